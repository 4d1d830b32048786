#pragma once

#include <vector>

#include "base/Ptr.h"
#include "engine/Ref.h"

class Card3D;

// What the intro and the mulligan tell each other.
struct MatchIntroSettings : Record {
    bool IsPlayerFirst = false;
    std::vector<Ref<Card3D>> CardsForMulligan;
    // The slots of the mulligan's stage from which cards were given back, in that order.
    std::vector<int32_t> CardsForRedraw;

    void CompleteMulliganPhase() { CardsForMulligan.clear(); }
};
