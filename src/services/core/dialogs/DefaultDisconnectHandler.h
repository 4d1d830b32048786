#pragma once

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

// One of the `PlainDialogs`: tells that the connection is lost. A press starts the client anew.
class DefaultDisconnectHandler : public Component {
    DESCRIBED(DefaultDisconnectHandler, Component)

public:
    static void DisconnectHandler(ServiceEnum service, DisconnectReason reason, float secondsToAllowReconnect);
    static bool IsActive();

private:
    void GuiPass() override;
};
