#pragma once

#include "services/core/neighbours/StartUp.h"

struct StartUpByHand : StartUp {
    bool LocalResourcesAvailable() override { return HasLocalResources; }
    bool IsIniting() override { return IsStarting; }

    bool HasLocalResources = true;
    bool IsStarting = true;
};

// The client is starting, until the test says otherwise.
using TestStartUp = StartUp::Replaced<StartUpByHand>;
