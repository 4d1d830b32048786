/*
 * Ties an event of the arena to a weighted list of announcer clips, with optional details of the
 * situation.
 */
#pragma once

#include "config/ResourceIds.h"
#include "config/match/CardLaneType.h"

// Values follow the order of the names from None at 0, so inserting one in the middle renumbers
// those after it.
ENUM(ArenaAudioTriggerType, int32_t, None, PayEntryCost, InspectClassChoice, DraftChoiceLegendary, ClickPlay_VersusOnly,
     ClickPlayFeatureMatch_SoloOnly, PlayerMatchFound, MatchBegin_FirstMatchRank_VersusOnly, ClickPlayBoss_SoloOnly,
     Rematch_SoloOnly, EnterPlayScreenAfterWin, EnterPlayScreenAfterLoss, EnterPlayScreenMaxLosses,
     EnterPlayScreenMaxWins_VersusOnly, EnterPlayScreenAfterBossWin_SoloOnly, EnterPlayScreenResign, DraftPrizePick,
     RankUpgrade, MatchIntroSpecialLane_SoloOnly, MatchIntroSpecialScenario_SoloOnly, MatchIntroBoss_SoloOnly,
     MatchPlayerEvent_Prophecy1, MatchPlayerEvent_Prophecy2, MatchPlayerEvent_Prophecy3,
     MatchPlayerEvent_PlayAllySuccess, MatchPlayerEvent_PlayAllyFail, MatchPlayerEvent_Deal15PlusDamageDuringTurn,
     MatchPlayerEvent_PlayActionCost7Plus, MatchPlayerOrOpponentEvent_PlayCreaturewWithAttack8Plus,
     MatchPlayerOrOpponentEvent_CreatureAttacksWithAttack8Plus, RewardsScreen0To1Wins, RewardsScreen2To4Wins,
     RewardsScreen5PlusWins, RewardsScreenMaxWins);

// One clip among the alternatives of an entry.
struct ArenaWeightedVOAudio {
    DESCRIBED(ArenaWeightedVOAudio)

    std::string AudioName;
    // Defaults to 0, so an authored clip should state its weight.
    int32_t Weight = 0;
};

// What the arena announcer may say at one kind of event; the last fields narrow it down.
struct ArenaVOData : Record {
    DESCRIBED(ArenaVOData, Record)

    UniqueResourceId ResourceId;
    ArenaAudioTriggerType TriggerType = ArenaAudioTriggerType::None;
    uint32_t ContentPackIndex = 0;
    std::vector<ArenaWeightedVOAudio> WeightedAudio;
    // The class and the scenario are held as references, not as embedded records.
    UniqueResourceReference ArenaClass;
    UniqueResourceReference Scenario;
    CardLaneType LaneType = CardLaneType::None;
    // The default 0 lies outside the ranks of ArenaRanks, which run from 9 down to 1.
    int32_t RankValue = 0;
};
