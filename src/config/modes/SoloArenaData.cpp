#include "config/modes/SoloArenaData.h"

DESCRIBE(ArenaClass) {
    FIELD(ResourceId);
    FIELD(Name);
    FIELD(Description);
    FIELD(Colors);
    FIELD(CanBeFirstRun);
}

DESCRIBE(SoloArenaScenario) {
    FIELD(ResourceId);
    FIELD(Scenario);
    FIELD(EloModifier);
    FIELD(Type);
    FIELD(Name);
    FIELD(Description);
}

DESCRIBE(SoloArenaScenarioWeight) {
    FIELD(ScenarioType);
    FIELD(Weight);
}

DESCRIBE(SoloArenaWeightsPerSlot) {
    FIELD(ScenarioWeights);
}

DESCRIBE(SoloArenaLaneChances) {
    FIELD(WeightPerNumberOfSpeicalLanes);
    FIELD(NormalWidthWeight);
    FIELD(SpecialWidthWeight);
}

DESCRIBE(FeatureMatch) {
    FIELD(EloValue);
    FIELD(Scenario);
}

DESCRIBE(FirstSoloArenaData) {
    FIELD(EasyDeck);
    FIELD(HardDeck);
    FIELD(ScenarioType);
    FIELD(NumSpecialLanes);
}

DESCRIBE(SoloArenaCampaignRatingData) {
    FIELD(Scenario);
    FIELD(RatingChangeForLoss);
    FIELD(RatingChangeForWin);
}

DESCRIBE(SoloArenaConstants) {
    FIELD(CardsToDraftAtStart);
    FIELD(CardsToDraftAfterWin);
    FIELD(TotalNumMatches);
    FIELD(LossesAllowed);
    FIELD(MaxWinsForCampaignRatingPerScenario);
    FIELD(MaxLossesForCampaignRatingPerScenario);
    FIELD(SoloArenaStartElo);
    FIELD(SoloArenaStartMinElo);
    FIELD(SoloArenaStartMaxElo);
    FIELD(SoloArenaMinElo);
    FIELD(SoloArenaMaxElo);
    FIELD(FeatureMatchChancePerRun);
    FIELD(SoloArenaEndEloAdjustmentByWins);
    FIELD(MinEloRangePerOpponent);
    FIELD(MaxEloRangePerOpponent);
}

DESCRIBE(SoloArenaData) {
    FIELD(ArenaClasses);
    FIELD(PossibleLanes);
    FIELD(DoubleLanes);
    FIELD(BossScenarios);
    FIELD(SoloArenaScenarioModifiers, NotBinary);
    FIELD(FeatureMatches, NotBinary);
    FIELD(FirstSoloArenaRun, NotBinary);
    FIELD(CampaignRatingData, NotBinary);
    FIELD(ScenarioWeightsPerSlot, NotBinary);
    FIELD(Constants, NotBinary);
    FIELD(VOData);
}
