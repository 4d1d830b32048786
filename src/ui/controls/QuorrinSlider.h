#pragma once

#include <string>

#include "engine/ui/UiEvents.h"

// Gives the slider on its object its sounds.
class QuorrinSlider : public Component, public PointerDownHandler, public PointerUpHandler, public SubmitHandler {
    DESCRIBED(QuorrinSlider, Component)

public:
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    // Accepted, so that it goes no further.
    void OnSubmit(UiEvent&) override {}

private:
    void Created() override;
    void HandleValueChanged();

    std::string _pointerDownAudio = "MouseClickBtn";
    std::string _pointerUpAudio = "MouseClickBtn";
    Ref<Slider> _slider;
};
