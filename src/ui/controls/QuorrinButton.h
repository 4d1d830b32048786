#pragma once

#include <string>
#include <vector>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Selectable.h"
#include "ui/controls/HighlightFade.h"
#include "ui/controls/SpriteOutlineGlow.h"

// Stands beside a button, a toggle or another control and gives it highlights that fade and the sounds of the
// interface.
class QuorrinButton : public Component,
                      public PointerEnterHandler,
                      public PointerExitHandler,
                      public PointerDownHandler,
                      public PointerUpHandler,
                      public SelectHandler,
                      public DeselectHandler {
    DESCRIBED(QuorrinButton, Component)

public:
    struct OutlineCreationSettings {
        DESCRIBED(OutlineCreationSettings)

        SpriteOutlineGlow::TextureType Type = SpriteOutlineGlow::TextureType::Default;
        Ref<::Image> Image;
        Vector2 InflateAmount{3, 3};
    };

    // Another graphic that changes its colour with the control.
    struct ColorTransition {
        DESCRIBED(ColorTransition)

        Ref<Graphic> TargetGraphic;
        ColourSet Colors;
    };

    // Both act as if the pointer came or went, to mark one of a row as the current one.
    void Highlight_On();
    void Highlight_Off();

    void SetHighlightActive(bool isActive);
    void SetSelectedActive(bool isActive, HighlightFade::Speed speed = HighlightFade::Speed::Fade);

    // Empty = silent.
    void SetClickAudioName(const std::string& audioName) { _clickAudioName = audioName; }
    void SetHoverAudioName(const std::string& audioName) { _hoverAudioName = audioName; }

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent&) override { Highlight_Off(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;

    void CreateOutlineGlows();
    void HandleToggleChanged();
    bool IsInteractable() const;
    bool IsToggledOn() const;
    // A control that cannot be used keeps the colours of a disabled one.
    void ShowColours(Colour ColourSet::* ofState, HighlightFade::Speed speed = HighlightFade::Speed::Fade) const;

    Ref<CanvasGroup> mouseOverGraphic;
    Ref<CanvasGroup> selectedGraphic;
    std::vector<ColorTransition> extraColorTransitions;
    bool _createSpriteOutlineGlows = false;
    OutlineCreationSettings _mouseoverOutline;
    OutlineCreationSettings _selectedOutline;

    bool _playClickSound = true;
    bool _playHoverSound = true;
    bool _playtoggleOnSound = true;
    bool _playtoggleOffSound = true;
    bool _playNonInteractableSound = false;
    std::string _clickAudioName = "MouseClickBtn";
    std::string _hoverAudioName = "MouseOverBtn";
    std::string _toggleOnAudioName = "MouseClickBtn";
    std::string _toggleOffAudioName;
    std::string _nonInteractableAudioName = "globalui_nodelocked";

    Ref<Button> _button;
    Ref<Toggle> _toggle;
    Ref<Selectable> _otherSelectable;

    bool _isDown = false;
    bool _isHovered = false;
    // Which of the two highlights are shown.
    bool _isSelected = false;
    bool _isHighlighted = false;
    bool _lastInteractable = false;
};
