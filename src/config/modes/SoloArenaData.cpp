#include "config/modes/SoloArenaData.h"

DESCRIBE(ArenaClass) {
    FIELDS(ResourceId, Name, Description, Colors, CanBeFirstRun);
}

DESCRIBE(SoloArenaScenario) {
    FIELDS(ResourceId, Scenario, EloModifier, Type, Name, Description);
}

DESCRIBE(SoloArenaScenarioWeight) {
    FIELDS(ScenarioType, Weight);
}

DESCRIBE(SoloArenaWeightsPerSlot) {
    FIELD(ScenarioWeights);
}

DESCRIBE(SoloArenaLaneChances) {
    FIELDS(WeightPerNumberOfSpeicalLanes, NormalWidthWeight, SpecialWidthWeight);
}

DESCRIBE(FeatureMatch) {
    FIELDS(EloValue, Scenario);
}

DESCRIBE(FirstSoloArenaData) {
    FIELDS(EasyDeck, HardDeck, ScenarioType, NumSpecialLanes);
}

DESCRIBE(SoloArenaCampaignRatingData) {
    FIELDS(Scenario, RatingChangeForLoss, RatingChangeForWin);
}

DESCRIBE(SoloArenaConstants) {
    FIELDS(CardsToDraftAtStart, CardsToDraftAfterWin, TotalNumMatches, LossesAllowed,
           MaxWinsForCampaignRatingPerScenario, MaxLossesForCampaignRatingPerScenario, SoloArenaStartElo,
           SoloArenaStartMinElo, SoloArenaStartMaxElo, SoloArenaMinElo, SoloArenaMaxElo, FeatureMatchChancePerRun,
           SoloArenaEndEloAdjustmentByWins, MinEloRangePerOpponent, MaxEloRangePerOpponent);
}

DESCRIBE(SoloArenaData) {
    FIELDS(ArenaClasses, PossibleLanes, DoubleLanes, BossScenarios);
    FIELD(SoloArenaScenarioModifiers, NotBinary);
    FIELD(FeatureMatches, NotBinary);
    FIELD(FirstSoloArenaRun, NotBinary);
    FIELD(CampaignRatingData, NotBinary);
    FIELD(ScenarioWeightsPerSlot, NotBinary);
    FIELD(Constants, NotBinary);
    FIELD(VOData);
}
