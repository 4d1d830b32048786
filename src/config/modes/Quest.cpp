/*
 * Names the fields of a quest and its parts for `DESCRIBE`. In `Quest`, `Goal` stands apart from
 * the long list because it alone carries the `NotBinary` mark.
 */
#include "config/modes/Quest.h"

DESCRIBE(ValidMatchConditions, ValidMatchMode, ValidMatchTypes);
DESCRIBE(QuestUi, TitleText, GameText, Description, PostCompletion, GiverPortraitImage, CompletionPortraitImage,
         BannerImage);
DESCRIBE(QuestGoal, Type, Value, CardRequirements, WithNewDeck, WithAllPremiums, WithThreeAttributes, DeckAttributes,
         ValidMatchConditions, PlayerRequirements, ValidScenarios);

DESCRIBE(Quest) {
    FIELDS(ResourceId, Production, RerollEligible, NonDismissable, ValidDuringReplays, QuestType, QuestGiverType,
           RollingGuildType, IncrementGuildRanking, QuestRank, Ui, RewardBundle, RequiredTitle, RequiredQuests,
           SpecificOrder, Weight);
    // The mark holds for this field only, so `ContentPackIndex` needs a line of its own after it.
    FIELD(Goal, NotBinary);
    FIELD(ContentPackIndex);
}
