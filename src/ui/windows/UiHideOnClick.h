#pragma once

#include "engine/Component.h"

// Fades its object out when the player clicks it, or anything. In reserve.
class UiHideOnClick : public Component {
    DESCRIBED(UiHideOnClick, Component)

public:
    NESTED_ENUM(CloseStyle, int32_t, ClickSelf, ClickAnywhere);

    void Hide();

private:
    void Created() override;
    void Enabled() override;
    Routine HideOnAnyClick();

    CloseStyle _CloseStyle = CloseStyle::ClickSelf;
};
