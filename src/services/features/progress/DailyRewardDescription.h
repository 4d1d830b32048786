#pragma once

#include <cstdint>
#include <string>

#include "base/Enum.h"
#include "base/Fields.h"

// One day in the schedule of what players get for coming back.
struct DailyRewardDescription {
    DESCRIBED(DailyRewardDescription)
    // How the reward looks before it is delivered.
    NESTED_ENUM(PreRewardedVisibiliyType, int32_t, Unknown, Visible, Mystery, MysteryCard);

    std::string scheduleKey;
    PreRewardedVisibiliyType preRewardedVisibility = PreRewardedVisibiliyType::Unknown;
    // What it shows; a key of the UIResourceManager.
    std::string displayKey;
    int32_t amount = 0;
    bool delivered = false;
    bool deliveredToday = false;
};
