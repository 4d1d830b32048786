#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

class Button;

// The tile of the current event on the landing page.
// STAND-IN
class MenuEventsWidget : public Component {
    DESCRIBED(MenuEventsWidget, Component)

public:
    Event<> OnMainBtnPressed;
    Event<> OnRewardBtnPressed;

    void UpdateUi() {}
    void SetInteractability(bool isInteractable);

private:
    void Created() override;

    Ref<Button> _mainBtn;
    Ref<Button> _rewardsBtn;
};
