/*
 * Left clicks and submits both end in Click, which raises OnClick only while the button is usable.
 */
#include "engine/ui/Button.h"

DESCRIBE(Button) {
    OPERATION(Click);
}

void Button::Click() {
    if (IsUsable())
        OnClick();
}

void Button::OnPointerClick(PointerEvent& event) {
    if (event.Button == MouseButton::Left)
        Click();
}

void Button::OnSubmit(UiEvent&) {
    Click();
}
