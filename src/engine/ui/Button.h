#pragma once

#include "engine/ui/Selectable.h"

class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
    DESCRIBED(Button, Selectable)

public:
    Event<> OnClick;

    // As if the player had pressed it; nothing when it is not interactable.
    void Click();

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
};
