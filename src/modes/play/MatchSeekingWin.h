#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/matches/MatchRecords.h"

// The wait for an opponent.
// STAND-IN
class MatchSeekingWin : public Component {
    DESCRIBED(MatchSeekingWin, Component)

public:
    Event<> OnMatchSeekCancel;

    void Show(MatchType, const std::string& /*friendOuid*/) {}
};
