#include "config/modes/Quest.h"

DESCRIBE(ValidMatchConditions) {
    FIELD(ValidMatchMode);
    FIELD(ValidMatchTypes);
}

DESCRIBE(QuestUi) {
    FIELD(TitleText);
    FIELD(GameText);
    FIELD(Description);
    FIELD(PostCompletion);
    FIELD(GiverPortraitImage);
    FIELD(CompletionPortraitImage);
    FIELD(BannerImage);
}

DESCRIBE(QuestGoal) {
    FIELD(Type);
    FIELD(Value);
    FIELD(CardRequirements);
    FIELD(WithNewDeck);
    FIELD(WithAllPremiums);
    FIELD(WithThreeAttributes);
    FIELD(DeckAttributes);
    FIELD(ValidMatchConditions);
    FIELD(PlayerRequirements);
    FIELD(ValidScenarios);
}

DESCRIBE(Quest) {
    FIELD(ResourceId);
    FIELD(Production);
    FIELD(RerollEligible);
    FIELD(NonDismissable);
    FIELD(ValidDuringReplays);
    FIELD(QuestType);
    FIELD(QuestGiverType);
    FIELD(RollingGuildType);
    FIELD(IncrementGuildRanking);
    FIELD(QuestRank);
    FIELD(Ui);
    FIELD(RewardBundle);
    FIELD(RequiredTitle);
    FIELD(RequiredQuests);
    FIELD(SpecificOrder);
    FIELD(Weight);
    FIELD(Goal, NotBinary);
    FIELD(ContentPackIndex);
}
