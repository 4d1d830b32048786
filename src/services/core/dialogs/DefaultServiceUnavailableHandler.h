#pragma once

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

// One of the `PlainDialogs`: tells that a service is not available, and goes away by itself.
class DefaultServiceUnavailableHandler : public Component {
    DESCRIBED(DefaultServiceUnavailableHandler, Component)

public:
    static void ServiceUnavailableHandler(ServiceEnum service);
    static bool IsActive();

private:
    void GuiPass() override;
};
