#pragma once

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

class DefaultProgressHandler : public Component {
    DESCRIBED(DefaultProgressHandler, Component)

public:
    static void ProgressHandler(ProgressCode progressCode);

private:
    void GuiPass() override;
};
