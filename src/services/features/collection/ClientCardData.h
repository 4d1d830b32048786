#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Enum.h"
#include "base/Ptr.h"

// What the client knows of a card type and the backend does not send.
struct ClientCardData : Record {
    // The kinds of cards that a deck counts.
    NESTED_ENUM(TrackedSubType, int32_t, Creature, Avatar, Item, Spell, Shout, Support, HasAction, HasAbility, Prophecy,
                Unknown);
    static constexpr size_t TrackedSubTypeCount = static_cast<size_t>(TrackedSubType::Unknown) + 1;

    std::string Name;
    std::string Description;
    std::string Image;
    bool Unique = false;
    int32_t ManaCost = 0;
    std::vector<TrackedSubType> TrackedSubTypes;
};
