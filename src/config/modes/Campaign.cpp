#include "config/modes/Campaign.h"

DESCRIBE(ChapterEventOutcome) {
    FIELDS(DisplayName, Act, Chapter, ChapterEvent, ModalType, ModalChoiceIndex);
}

DESCRIBE(GatedScenario) {
    FIELDS(Scenario, MasterScenario, RequiredOutcomes, TitleAwarded, MasterTitleAwarded);
}

DESCRIBE(GatedCinematic) {
    FIELDS(Cinematic, TitleAwarded, RequiredOutcomes);
}

DESCRIBE(GatedStoryDialogueOption) {
    FIELDS(ButtonTextKey, ButtonDescriptionKey, ButtonDescriptionKeyMaster, CardChoice, GoldChoice, RequiredOutcomes);
}

DESCRIBE(StoryDialogueData) {
    FIELDS(CoinImage, DialogueTextKey, DialogueAudio, ContentPackIndex, EndConversationBranch, Option1, Option2,
           Option3);
}

DESCRIBE(StoryDialogueModal) {
    FIELDS(PopupTitleKey, DialogueDataEvents);
}

DESCRIBE(MapPosition) {
    FIELDS(x, y);
}

DESCRIBE(ChapterEvent) {
    FIELDS(ResourceId, Production, GatedScenarios, Position, IntroModal, EndingModal, CoinImage, RewardsBundleKey,
           MasterRewardsBundleKey, NormalCardRewardUiCount, MasterCardRewardUiCount, IntroFirstChoiceRewardsBundleKey,
           IntroFirstChoiceMasterRewardsBundleKey, IntroSecondChoiceRewardsBundleKey,
           IntroSecondChoiceMasterRewardsBundleKey, IsHiddenFromMap, RequiredOutcomes, AltRequiredOutcomes);
}

DESCRIBE(Chapter) {
    FIELDS(ResourceId, Production, DisplayNameLockedKey, DisplayNameUnlockedKey, DisplayNameCompletedKey,
           DisplaySubTitleKey, DisplayChapterNumber, DisplayRulesDescriptionKey, SkillsTaughtKeys, HasRewardCards,
           HasRewardGold, HasRewardGems, HasRewardDecks, HasRewardPacks, HasRewardEventTicket, DisplayIcon, MapImage,
           UseTreasureLockedIcon, DisplayDescription, NewAllyImage, NewAllyLocKey, GatedIntroCinematics,
           GatedEndingCinematics, PostRewardChoiceCinematics, IntroModal, EndingModal, ChapterEvents, RequiredOutcomes,
           ChapterEventsToComplete);
}

DESCRIBE(Act) {
    FIELDS(ResourceId, Production, DisplayNameKey, DisplayDescriptionOwnedKey, DisplayDescriptionUnownedKey,
           DisplayDescription, DisplayIcon, Chapters);
}

DESCRIBE(Campaign) {
    FIELDS(ResourceId, Production, DisplayNameKey, DisplayDescriptionKey, ContentPackIndex, DisplayIcon, DisplayBanner,
           IsLinear, IsPuzzle, EpisodeSelectSkin, Acts);
}
