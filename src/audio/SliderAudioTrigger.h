#pragma once

#include "engine/ui/UiEvents.h"

// Clicks when a slider is taken and let go. In reserve.
class SliderAudioTrigger : public Component, public PointerDownHandler, public PointerUpHandler {
    DESCRIBED(SliderAudioTrigger, Component)

public:
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
};
