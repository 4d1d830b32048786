#pragma once

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

// One of the `PlainDialogs`: names what the services are doing while the player waits.
class DefaultProgressHandler : public Component {
    DESCRIBED(DefaultProgressHandler, Component)

public:
    static void ProgressHandler(ProgressCode progressCode);

private:
    void GuiPass() override;
};
