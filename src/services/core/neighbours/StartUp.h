#pragma once

#include "base/Neighbour.h"
#include "engine/Engine.h"

// How far the client has come up, and the way out for who gets no further.
class StartUp : public Neighbour<StartUp> {
public:
    // The content that the client ships can be used. Before that the services do nothing.
    virtual bool LocalResourcesAvailable() { return true; }
    // The start-up sequence runs: what it waits for is asked for until it is there.
    virtual bool IsIniting() { return false; }
    virtual void QuitApplication() { Engine::Quit(); }
};
