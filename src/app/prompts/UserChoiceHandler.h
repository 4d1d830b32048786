#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "ui/windows/ServiceDialogs.h"

class FirstTimeSignOnChoiceWin;

// Asks the player, for the services, to choose between two things.
class UserChoiceHandler : public Component, public ServiceDialog {
    DESCRIBED(UserChoiceHandler, Component)

public:
    void OnUserChoice(const std::string& titleKey, const std::string& descriptionKey, const std::string& firstOptionKey,
                      const std::string& secondOptionKey,
                      std::function<void(UserChoice choice, const std::string& language)> selectionCallback);

    void AddTo(ServiceHandlers& handlers) override;
    void DestroyFirstTimeSignOnWin() override;

private:
    // None once the player has signed on.
    Ref<FirstTimeSignOnChoiceWin> _firstTimeSignOnWin;
};
