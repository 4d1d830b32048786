#pragma once

#include <string>

#include "engine/Component.h"
#include "ui/windows/ServiceDialogs.h"

// What the player reads meanwhile.
namespace ProgressLocMappings {

// The key of a text. Empty: the code has none.
std::string GetLocKey(ProgressCode progressCode);

}  // namespace ProgressLocMappings

// Shows the loading screen while the services are busy, and tells with what.
class ProgressHandler : public Component, public ServiceDialog {
    DESCRIBED(ProgressHandler, Component)

public:
    static void OnProgress(ProgressCode progressCode);

    void AddTo(ServiceHandlers& handlers) override { handlers.Progress = &OnProgress; }
};
