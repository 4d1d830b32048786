#pragma once

#include "engine/Component.h"
#include "ui/windows/ServiceDialogs.h"

// Shows the loading screen while the services are busy, and tells with what.
class ProgressHandler : public Component, public ServiceDialog {
    DESCRIBED(ProgressHandler, Component)

public:
    static void OnProgress(ProgressCode progressCode);

    void AddTo(ServiceHandlers& handlers) override { handlers.Progress = &OnProgress; }
};
