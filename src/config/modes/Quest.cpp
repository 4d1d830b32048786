#include "config/modes/Quest.h"

DESCRIBE(ValidMatchConditions) {
    FIELDS(ValidMatchMode, ValidMatchTypes);
}

DESCRIBE(QuestUi) {
    FIELDS(TitleText, GameText, Description, PostCompletion, GiverPortraitImage, CompletionPortraitImage, BannerImage);
}

DESCRIBE(QuestGoal) {
    FIELDS(Type, Value, CardRequirements, WithNewDeck, WithAllPremiums, WithThreeAttributes, DeckAttributes,
           ValidMatchConditions, PlayerRequirements, ValidScenarios);
}

DESCRIBE(Quest) {
    FIELDS(ResourceId, Production, RerollEligible, NonDismissable, ValidDuringReplays, QuestType, QuestGiverType,
           RollingGuildType, IncrementGuildRanking, QuestRank, Ui, RewardBundle, RequiredTitle, RequiredQuests,
           SpecificOrder, Weight);
    FIELD(Goal, NotBinary);
    FIELD(ContentPackIndex);
}
