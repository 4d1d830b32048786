#include "config/modes/Campaign.h"

DESCRIBE(ChapterEventOutcome) {
    FIELD(DisplayName);
    FIELD(Act);
    FIELD(Chapter);
    FIELD(ChapterEvent);
    FIELD(ModalType);
    FIELD(ModalChoiceIndex);
}

DESCRIBE(GatedScenario) {
    FIELD(Scenario);
    FIELD(MasterScenario);
    FIELD(RequiredOutcomes);
    FIELD(TitleAwarded);
    FIELD(MasterTitleAwarded);
}

DESCRIBE(GatedCinematic) {
    FIELD(Cinematic);
    FIELD(TitleAwarded);
    FIELD(RequiredOutcomes);
}

DESCRIBE(GatedStoryDialogueOption) {
    FIELD(ButtonTextKey);
    FIELD(ButtonDescriptionKey);
    FIELD(ButtonDescriptionKeyMaster);
    FIELD(CardChoice);
    FIELD(GoldChoice);
    FIELD(RequiredOutcomes);
}

DESCRIBE(StoryDialogueData) {
    FIELD(CoinImage);
    FIELD(DialogueTextKey);
    FIELD(DialogueAudio);
    FIELD(ContentPackIndex);
    FIELD(EndConversationBranch);
    FIELD(Option1);
    FIELD(Option2);
    FIELD(Option3);
}

DESCRIBE(StoryDialogueModal) {
    FIELD(PopupTitleKey);
    FIELD(DialogueDataEvents);
}

DESCRIBE(MapPosition) {
    FIELD(x);
    FIELD(y);
}

DESCRIBE(ChapterEvent) {
    FIELD(ResourceId);
    FIELD(Production);
    FIELD(GatedScenarios);
    FIELD(Position);
    FIELD(IntroModal);
    FIELD(EndingModal);
    FIELD(CoinImage);
    FIELD(RewardsBundleKey);
    FIELD(MasterRewardsBundleKey);
    FIELD(NormalCardRewardUiCount);
    FIELD(MasterCardRewardUiCount);
    FIELD(IntroFirstChoiceRewardsBundleKey);
    FIELD(IntroFirstChoiceMasterRewardsBundleKey);
    FIELD(IntroSecondChoiceRewardsBundleKey);
    FIELD(IntroSecondChoiceMasterRewardsBundleKey);
    FIELD(IsHiddenFromMap);
    FIELD(RequiredOutcomes);
    FIELD(AltRequiredOutcomes);
}

DESCRIBE(Chapter) {
    FIELD(ResourceId);
    FIELD(Production);
    FIELD(DisplayNameLockedKey);
    FIELD(DisplayNameUnlockedKey);
    FIELD(DisplayNameCompletedKey);
    FIELD(DisplaySubTitleKey);
    FIELD(DisplayChapterNumber);
    FIELD(DisplayRulesDescriptionKey);
    FIELD(SkillsTaughtKeys);
    FIELD(HasRewardCards);
    FIELD(HasRewardGold);
    FIELD(HasRewardGems);
    FIELD(HasRewardDecks);
    FIELD(HasRewardPacks);
    FIELD(HasRewardEventTicket);
    FIELD(DisplayIcon);
    FIELD(MapImage);
    FIELD(UseTreasureLockedIcon);
    FIELD(DisplayDescription);
    FIELD(NewAllyImage);
    FIELD(NewAllyLocKey);
    FIELD(GatedIntroCinematics);
    FIELD(GatedEndingCinematics);
    FIELD(PostRewardChoiceCinematics);
    FIELD(IntroModal);
    FIELD(EndingModal);
    FIELD(ChapterEvents);
    FIELD(RequiredOutcomes);
    FIELD(ChapterEventsToComplete);
}

DESCRIBE(Act) {
    FIELD(ResourceId);
    FIELD(Production);
    FIELD(DisplayNameKey);
    FIELD(DisplayDescriptionOwnedKey);
    FIELD(DisplayDescriptionUnownedKey);
    FIELD(DisplayDescription);
    FIELD(DisplayIcon);
    FIELD(Chapters);
}

DESCRIBE(Campaign) {
    FIELD(ResourceId);
    FIELD(Production);
    FIELD(DisplayNameKey);
    FIELD(DisplayDescriptionKey);
    FIELD(ContentPackIndex);
    FIELD(DisplayIcon);
    FIELD(DisplayBanner);
    FIELD(IsLinear);
    FIELD(IsPuzzle);
    FIELD(EpisodeSelectSkin);
    FIELD(Acts);
}
