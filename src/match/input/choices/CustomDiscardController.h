#pragma once

#include "engine/Component.h"
#include "match/input/choices/ICustomInputController.h"

// A question of yes or no over a card: keep or discard it, exalt it or not.
class CustomDiscardController : public Component, public ICustomInputController {
    DESCRIBED(CustomDiscardController, Component)

public:
    void Open(const CustomQuestion& question) override;
    Ref<LocalizeScrivenTelvo> Prompt() const override;
    void HandleButton(GamepadBoardInput::ButtonPress button) override;
    std::optional<int32_t> GetCustomChoiceIndex() const override { return _choice; }

private:
    enum Choice : int32_t { Keep, Discard };

    void Choose(Choice choice) { _choice = _choice.value_or(choice); }

    std::optional<int32_t> _choice;
};
