/*
 * Joins event handlers with a check in each frame to drive two highlights, for hovering and for
 * typing, on one text field.
 */
#pragma once

#include <string>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/UiEvents.h"

// Gives the text field on its object highlights that fade, and sounds.
class QuorrinInputField : public Component,
                          public SelectHandler,
                          public DeselectHandler,
                          public PointerEnterHandler,
                          public PointerExitHandler {
    DESCRIBED(QuorrinInputField, Component)

public:
    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

private:
    void Created() override;
    void EachFrame() override;
    void Disabled() override;

    Ref<CanvasGroup> mouseOverGraphic;
    Ref<CanvasGroup> selectedGraphic;
    bool _playClickSound = true;
    bool _playHoverSound = true;
    std::string _clickAudioName = "MouseClickBtn";
    std::string _hoverAudioName = "MouseOverBtn";

    Ref<TextField> _input;
    // Each flag goes with one graphic, _isSelected with selectedGraphic and _isHighlighted with
    // mouseOverGraphic, and is handed to HighlightFade together with it.
    bool _isSelected = false;
    bool _isHighlighted = false;
};
