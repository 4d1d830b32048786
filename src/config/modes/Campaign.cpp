/*
 * Lists the serialized fields of the story, from single conditions up to the whole campaign. The
 * records nest, so describing a campaign reaches its acts, chapters and events through their
 * lists. A new member has to be named here as well to become part of the serialized data.
 */
#include "config/modes/Campaign.h"

DESCRIBE(ChapterEventOutcome, DisplayName, Act, Chapter, ChapterEvent, ModalType, ModalChoiceIndex);
DESCRIBE(GatedScenario, Scenario, MasterScenario, RequiredOutcomes, TitleAwarded, MasterTitleAwarded);
DESCRIBE(GatedCinematic, Cinematic, TitleAwarded, RequiredOutcomes);
// RequiredOutcomes has the same form in each gated type, so one kind of condition serves matches,
// cinematics and answers.
DESCRIBE(GatedStoryDialogueOption, ButtonTextKey, ButtonDescriptionKey, ButtonDescriptionKeyMaster, CardChoice,
         GoldChoice, RequiredOutcomes);
// The three options are pointers that stay null unless authored, so readers must check each one.
DESCRIBE(StoryDialogueData, CoinImage, DialogueTextKey, DialogueAudio, ContentPackIndex, EndConversationBranch, Option1,
         Option2, Option3);
DESCRIBE(StoryDialogueModal, PopupTitleKey, DialogueDataEvents);
DESCRIBE(MapPosition, x, y);
DESCRIBE(ChapterEvent, ResourceId, Production, GatedScenarios, Position, IntroModal, EndingModal, CoinImage,
         RewardsBundleKey, MasterRewardsBundleKey, NormalCardRewardUiCount, MasterCardRewardUiCount,
         IntroFirstChoiceRewardsBundleKey, IntroFirstChoiceMasterRewardsBundleKey, IntroSecondChoiceRewardsBundleKey,
         IntroSecondChoiceMasterRewardsBundleKey, IsHiddenFromMap, RequiredOutcomes, AltRequiredOutcomes);
// ChapterEventsToComplete is listed although it is filled during preparation, which lets the
// prepared result travel with the chapter.
DESCRIBE(Chapter, ResourceId, Production, DisplayNameLockedKey, DisplayNameUnlockedKey, DisplayNameCompletedKey,
         DisplaySubTitleKey, DisplayChapterNumber, DisplayRulesDescriptionKey, SkillsTaughtKeys, HasRewardCards,
         HasRewardGold, HasRewardGems, HasRewardDecks, HasRewardPacks, HasRewardEventTicket, DisplayIcon, MapImage,
         UseTreasureLockedIcon, DisplayDescription, NewAllyImage, NewAllyLocKey, GatedIntroCinematics,
         GatedEndingCinematics, PostRewardChoiceCinematics, IntroModal, EndingModal, ChapterEvents, RequiredOutcomes,
         ChapterEventsToComplete);
DESCRIBE(Act, ResourceId, Production, DisplayNameKey, DisplayDescriptionOwnedKey, DisplayDescriptionUnownedKey,
         DisplayDescription, DisplayIcon, Chapters);
// Acts holds the acts themselves, not references to them.
DESCRIBE(Campaign, ResourceId, Production, DisplayNameKey, DisplayDescriptionKey, ContentPackIndex, DisplayIcon,
         DisplayBanner, IsLinear, IsPuzzle, EpisodeSelectSkin, Acts);
