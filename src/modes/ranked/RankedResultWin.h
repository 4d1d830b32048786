#pragma once

#include <string>

#include "engine/Component.h"

// What a match has done to the player's rank.
// STAND-IN
class RankedResultWin : public Component {
    DESCRIBED(RankedResultWin, Component)

public:
    NESTED_ENUM(DisplayMode, int32_t, END_GAME);

    void ShowWindow(DisplayMode mode, const std::string& rankRatingMode, const std::string& legendRatingMode);
    bool IsFinished() const { return true; }
};
