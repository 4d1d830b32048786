#pragma once

#include "config/GameConfiguration.h"

// One card of the tests. Creatures attack once a turn.
struct TestCard {
    const char* Name;
    // Names the `CardDefinition`: Creature, Action, Item, Support or Avatar.
    const char* Kind;
    int32_t Cost;
    int32_t Attack;
    int32_t Health;
    // As "Taunt, Rally 2".
    std::string_view Keywords = "";
    // Anything else that a card may have, as JSON.
    std::string_view More = "{}";
};

// A small configuration: the zones of a match, the kinds of cards and a few cards of each, and scenario 1, a duel.
// Cards have the ids 1, 2, 3... in the order in which they were added.
Ptr<GameConfiguration> MakeTestConfiguration();
Card& AddTestCard(GameConfiguration& configuration, const TestCard& row);
