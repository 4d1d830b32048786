#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "ui/windows/WinManager.h"

// Asks the player, for the services, to choose between two things.
class UserChoiceHandler : public Component, public ServiceDialog {
    DESCRIBED(UserChoiceHandler, Component)

public:
    static void OnUserChoice(const std::string& titleKey, const std::string& descriptionKey,
                             const std::string& firstOptionKey, const std::string& secondOptionKey,
                             std::function<void(UserChoice choice, const std::string& language)> selectionCallback);

    void AddTo(ServiceHandlers& handlers) override { handlers.UserChoice = &OnUserChoice; }
};
