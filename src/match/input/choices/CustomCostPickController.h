#pragma once

#include "engine/Component.h"
#include "match/input/choices/ICustomInputController.h"

class TabGroup;

// A choice of one cost; the answer is the place of its tab.
class CustomCostPickController : public Component, public ICustomInputController {
    DESCRIBED(CustomCostPickController, Component)

public:
    void Open(const CustomQuestion& question) override;
    Ref<LocalizeScrivenTelvo> Prompt() const override;
    void HandleButton(GamepadBoardInput::ButtonPress button) override;
    void ChooseMarked() override { Confirm(); }
    std::optional<int32_t> GetCustomChoiceIndex() const override { return _value; }

private:
    void Confirm();

    Ref<::TabGroup> TabGroup;

    std::optional<int32_t> _value;
};
