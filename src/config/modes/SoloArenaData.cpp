/*
 * Names the fields of the solo arena's data for `DESCRIBE`, from the single parts up to
 * `SoloArenaData`. In that last one, the fields that hold structs of the arena by value carry
 * `NotBinary`; the lists of pointers, references and lane types do not.
 */
#include "config/modes/SoloArenaData.h"

DESCRIBE(ArenaClass, ResourceId, Name, Description, Colors, CanBeFirstRun);
DESCRIBE(SoloArenaScenario, ResourceId, Scenario, EloModifier, Type, Name, Description);
DESCRIBE(SoloArenaScenarioWeight, ScenarioType, Weight);
DESCRIBE(SoloArenaWeightsPerSlot, ScenarioWeights);
// Each name must match its member letter for letter, `WeightPerNumberOfSpeicalLanes` included.
DESCRIBE(SoloArenaLaneChances, WeightPerNumberOfSpeicalLanes, NormalWidthWeight, SpecialWidthWeight);
DESCRIBE(FeatureMatch, EloValue, Scenario);
DESCRIBE(FirstSoloArenaData, EasyDeck, HardDeck, ScenarioType, NumSpecialLanes);
DESCRIBE(SoloArenaCampaignRatingData, Scenario, RatingChangeForLoss, RatingChangeForWin);
DESCRIBE(SoloArenaConstants, CardsToDraftAtStart, CardsToDraftAfterWin, TotalNumMatches, LossesAllowed,
         MaxWinsForCampaignRatingPerScenario, MaxLossesForCampaignRatingPerScenario, SoloArenaStartElo,
         SoloArenaStartMinElo, SoloArenaStartMaxElo, SoloArenaMinElo, SoloArenaMaxElo, FeatureMatchChancePerRun,
         SoloArenaEndEloAdjustmentByWins, MinEloRangePerOpponent, MaxEloRangePerOpponent);

// A new field needs a line here as well as its member, and must be placed by whether it takes the
// mark.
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
