#pragma once

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

class DefaultDisconnectHandler : public Component {
    DESCRIBED(DefaultDisconnectHandler, Component)

public:
    static void DisconnectHandler(ServiceEnum service, DisconnectReason reason, float secondsToAllowReconnect);
    static bool IsActive();

private:
    void GuiPass() override;
};
