#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "ui/windows/ServiceDialogs.h"

// Lets the player read, for the services, a document and agree to it.
class LegalChoiceHandler : public Component, public ServiceDialog {
    DESCRIBED(LegalChoiceHandler, Component)

public:
    static void OnLegalChoice(const std::string& name, const std::string& url,
                              std::function<void(bool accepted)> callback);

    void AddTo(ServiceHandlers& handlers) override { handlers.LegalChoice = &OnLegalChoice; }
};
