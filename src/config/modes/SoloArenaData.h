/*
 * Holds the configuration of the solo arena: the classes to draft from, the lanes and scenarios of
 * its matches, and the numbers that bound a run. `SoloArenaData` is the root. It owns modifiers,
 * weights and constants by value, and keeps classes and `VOData` by `Ptr`. Scenarios are named by
 * reference, so several parts can speak of the same one.
 */
#pragma once

#include "config/ResourceIds.h"
#include "config/cards/CardSubtype.h"
#include "config/match/CardLaneType.h"
#include "config/modes/ArenaVOData.h"

// A set of attributes to draft from.
struct ArenaClass : Record {
    DESCRIBED(ArenaClass, Record)

    UniqueResourceId ResourceId;
    LocalizedStringKey Name;
    LocalizedStringKey Description;
    std::vector<CardSubtype> Colors;
    // False unless set, so a class has to be marked to be open to a first run.
    bool CanBeFirstRun = false;
};

// Adds to a scenario what the arena needs to know of it. `ResourceId` is the entry's own, while
// `Scenario` points to the scenario it is about.
struct SoloArenaScenario {
    DESCRIBED(SoloArenaScenario)
    NESTED_ENUM(ScenarioType, int32_t, None, ProPlayer, ProAiMinor, ProAiMajor, ProBoth);

    UniqueResourceId ResourceId;
    UniqueResourceReference Scenario;
    int32_t EloModifier = 0;
    ScenarioType Type = ScenarioType::None;
    LocalizedStringKey Name;
    LocalizedStringKey Description;
};

struct SoloArenaScenarioWeight {
    DESCRIBED(SoloArenaScenarioWeight)

    SoloArenaScenario::ScenarioType ScenarioType = SoloArenaScenario::ScenarioType::None;
    int32_t Weight = 0;
};

// One slot of `ScenarioWeightsPerSlot`: the outer list goes by slot, this inner one gives the
// weights of the scenario types there.
struct SoloArenaWeightsPerSlot {
    DESCRIBED(SoloArenaWeightsPerSlot)

    std::vector<SoloArenaScenarioWeight> ScenarioWeights;
};

// In reserve.
struct SoloArenaLaneChances {
    DESCRIBED(SoloArenaLaneChances)

    std::vector<int32_t> WeightPerNumberOfSpeicalLanes;
    // With 100 here and 0 for the special width, the normal width has all the weight by default.
    int32_t NormalWidthWeight = 100;
    int32_t SpecialWidthWeight = 0;
};

struct FeatureMatch {
    DESCRIBED(FeatureMatch)

    int32_t EloValue = 0;
    UniqueResourceReference Scenario;
};

// Both decks share one scenario type and one number of special lanes.
struct FirstSoloArenaData {
    DESCRIBED(FirstSoloArenaData)

    UniqueResourceReference EasyDeck;
    UniqueResourceReference HardDeck;
    SoloArenaScenario::ScenarioType ScenarioType = SoloArenaScenario::ScenarioType::None;
    int32_t NumSpecialLanes = 0;
};

struct SoloArenaCampaignRatingData {
    DESCRIBED(SoloArenaCampaignRatingData)

    UniqueResourceReference Scenario;
    int32_t RatingChangeForLoss = 0;
    int32_t RatingChangeForWin = 0;
};

struct SoloArenaConstants {
    DESCRIBED(SoloArenaConstants)

    int32_t CardsToDraftAtStart = 30;
    // Comes on top of the cards at the start: by default, 8 wins make 30 + 8 * 1 = 38 drafted
    // cards.
    int32_t CardsToDraftAfterWin = 1;
    int32_t TotalNumMatches = 9;
    int32_t LossesAllowed = 3;
    int32_t MaxWinsForCampaignRatingPerScenario = 1;
    int32_t MaxLossesForCampaignRatingPerScenario = 3;
    // The default start value lies within the start limits, and these within the overall ones: 800
    // < 1000 < 1200 < 1350 < 2000. Keep that order when changing one of them.
    int32_t SoloArenaStartElo = 1200;
    int32_t SoloArenaStartMinElo = 1000;
    int32_t SoloArenaStartMaxElo = 1350;
    int32_t SoloArenaMinElo = 800;
    int32_t SoloArenaMaxElo = 2000;
    int32_t FeatureMatchChancePerRun = 50;
    // This list and the next two have no defaults, so an index into them is valid only once data
    // has filled them.
    std::vector<int32_t> SoloArenaEndEloAdjustmentByWins;
    std::vector<int32_t> MinEloRangePerOpponent;
    std::vector<int32_t> MaxEloRangePerOpponent;
};

// The arena against computer opponents.
struct SoloArenaData : Record {
    DESCRIBED(SoloArenaData, Record)

    std::vector<Ptr<ArenaClass>> ArenaClasses;
    std::vector<CardLaneType> PossibleLanes;
    std::vector<CardLaneType> DoubleLanes;
    std::vector<UniqueResourceReference> BossScenarios;
    std::vector<SoloArenaScenario> SoloArenaScenarioModifiers;
    std::vector<FeatureMatch> FeatureMatches;
    std::vector<FirstSoloArenaData> FirstSoloArenaRun;
    std::vector<SoloArenaCampaignRatingData> CampaignRatingData;
    std::vector<SoloArenaWeightsPerSlot> ScenarioWeightsPerSlot;
    SoloArenaConstants Constants;
    std::vector<Ptr<ArenaVOData>> VOData;
};
