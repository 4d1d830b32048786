#pragma once

#include "config/cards/Card.h"

struct CardSet : Record {
    DESCRIBED(CardSet, Record)

    std::string Name;
    LocalizedStringKey DisplayName;
    std::vector<Ptr<Card>> Cards;
    uint32_t ContentPackIndex = 0;
    // Shown together with the other promotional sets.
    bool DisplayAsPromo = false;
    std::string DisplayIcon;
};

// A folder of assets and how far it is from release.
struct ContentPack {
    DESCRIBED(ContentPack)
    NESTED_ENUM(State, int32_t, Placeholder, FutureRelease, Production);

    std::string name;
    std::string directory;
    State state = State::Placeholder;
    uint32_t packIndex = 0;

    const std::string& EditorName() const { return name; }
};
