#pragma once

#include "config/effects/Requirements.h"

// One step of a treasure hunt.
struct HuntData {
    DESCRIBED(HuntData)

    std::string Name;
    int32_t NumSuccesses = 1;
    std::vector<Ptr<ICardRequirement>> HuntRequirements;
};
