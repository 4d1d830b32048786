#pragma once

#include "engine/Component.h"

// A window's own back button. Windows lie behind the bars of the menus, so the button moves in front of those, and
// comes and goes with this object. The bar changes as soon as the window is left.
class BarBackButton : public Component {
    DESCRIBED(BarBackButton, Component)

public:
    Event<> OnClick;

private:
    void Created() override;
    void Enabled() override;
    void EachFrame() override;
    void Disabled() override;
    void Destroyed() override;
    void HandleClick();

    Ref<Button> _button;
};
