#pragma once

#include "base/Neighbour.h"

// The windows that only testers get.
class DeveloperTools : public Neighbour<DeveloperTools> {
public:
};
