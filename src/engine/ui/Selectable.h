#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/UiEvents.h"

// Colours for the states of a control.
struct ColourSet {
    DESCRIBED(ColourSet)

    Colour Normal;
    Colour Highlighted{0.96f, 0.96f, 0.96f, 1};
    Colour Pressed{0.78f, 0.78f, 0.78f, 1};
    Colour Disabled{0.78f, 0.78f, 0.78f, 0.5f};
    float Multiplier = 1;
    // A press shows at once; all other changes fade.
    float FadeSeconds = 0.1f;
};

// Pictures for the states of a control; none = the image's own.
struct SpriteSet {
    DESCRIBED(SpriteSet)

    Asset<Sprite> Highlighted;
    Asset<Sprite> Pressed;
    Asset<Sprite> Disabled;
};

ENUM(NavigationMode, uint8_t, None, Automatic, Explicit);

// Where the arrow keys lead. Neighbours may be missing: in automatic mode, the nearest control stands in for them.
struct Navigation {
    DESCRIBED(Navigation)

    NavigationMode Mode = NavigationMode::Automatic;
    Ref<Selectable> Up;
    Ref<Selectable> Down;
    Ref<Selectable> Left;
    Ref<Selectable> Right;
};

ENUM(ControlState, uint8_t, Normal, Highlighted, Pressed, Disabled);

// Base of all controls: shows its state and can be selected. Stands by itself on things that are no control but take
// part in navigation, also in the 3D world.
class Selectable : public Component,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public SelectHandler,
                   public DeselectHandler,
                   public MoveHandler {
    DESCRIBED(Selectable, Component)

public:
    // Its own flag, and that of all canvas groups above too.
    bool IsInteractableSelf() const { return _isInteractable; }
    bool IsInteractable() const;
    void SetInteractable(bool interactable);
    // Interactable, and there.
    bool IsUsable() const { return IsActiveAndEnabled() && IsInteractable(); }

    const ::Navigation& Navigation() const { return _navigation; }
    void SetNavigation(const ::Navigation& navigation) { _navigation = navigation; }
    Ref<Selectable> Neighbour(MoveDirection direction) const;
    void Select();

    // What shows the state; none = a graphic on the same object.
    Ref<Graphic> TargetGraphic() const;
    const ColourSet& Colours() const { return _colours; }
    void SetColours(const ColourSet& colours);

    ControlState State() const;

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnMove(MoveEvent& event) override;

protected:
    void Enabled() override;
    void Disabled() override;
    // Just before drawing, so that what happens in a frame is seen in it.
    void LateFrame() override;

    // Left button or touch, on a control that answers.
    bool Takes(const PointerEvent& event) const;
    ::Rectangle& Rectangle() const { return ::Rectangle::Of(*this); }

private:
    void ShowState(bool immediately);
    void ShowSprite(Image& image, ControlState before);
    void ShowCaptions(float seconds) const;
    Ref<Selectable> Nearest(const Vector3& ownDirection) const;

    bool _isInteractable = true;
    ::Navigation _navigation;
    Ref<Graphic> _targetGraphic;
    ColourSet _colours;
    SpriteSet _sprites;
    // Captions and the like that go pale while the control does not answer.
    std::vector<Ref<Graphic>> _captions;
    // Active while the player has chosen this control by keyboard.
    Ref<SceneObject> _focusMark;

    bool _isPointerInside = false;
    bool _isPressed = false;
    bool _isSelected = false;
    ControlState _shownState = ControlState::Normal;
    Asset<Sprite> _ownSprite;
};
