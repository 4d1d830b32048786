#pragma once

#include "base/Neighbour.h"
#include "services/core/ProfileRecords.h"

// The signed-on player, as others see them.
class OwnProfile : public Neighbour<OwnProfile> {
public:
    // The player's profile, with what is selected in each cosmetic category. Empty until it is loaded.
    virtual ProfileForOuidResponse Describe() { return {}; }
};
