#pragma once

#include "engine/Component.h"

// A window's own back button. Windows lie behind the bars of the menus, so the button moves in front of those, and
// comes and goes with this object. It goes as soon as the window begins to fade out, because the bar changes then.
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
