#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

class LocalizeScrivenTelvo;

// The first question on a new device: is this a new player, or one with an account?
class FirstTimeSignOnChoiceWin : public Component {
    DESCRIBED(FirstTimeSignOnChoiceWin, Component)

public:
    using SelectionCallback = std::function<void(UserChoice choice, const std::string& language)>;
    // The texts are given by their keys. The description may also be a text itself.
    void Ask(const std::string& descriptionKey, const std::string& firstOptionKey, const std::string& secondOptionKey,
             SelectionCallback selectionCallback);

private:
    void Created() override;
    void HandleOption(UserChoice choice);
    void Answer(UserChoice choice);

    Ref<LocalizeScrivenTelvo> _bodyText;
    Ref<LocalizeScrivenTelvo> _option1Text;
    Ref<LocalizeScrivenTelvo> _option2Text;
    Ref<Button> _option1Button;
    Ref<Button> _option2Button;

    SelectionCallback _onOptionButtonCallback;
};
