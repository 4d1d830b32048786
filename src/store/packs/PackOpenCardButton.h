#pragma once

#include "engine/Component.h"
#include "engine/input/Collider.h"
#include "ui/input/QuorrinEvents.h"

class Card3D;

// Tells when the pointer comes to one face of a card, and leaves it.
class PackOpenCardHoverDetector : public Component, public MouseHandler {
    DESCRIBED(PackOpenCardHoverDetector, Component)

public:
    Event<int> onMouseEnter;
    Event<int> onMouseExit;
    int Index = 0;

    void OnMouseEnter() override { onMouseEnter(Index); }
    void OnMouseExit() override { onMouseExit(Index); }
};

// Makes a card on the table a button that bobs, lifts and glows. Faces are 0, and 1 for the lower half of a double
// card.
class PackOpenCardButton : public Component,
                           public MouseHandler,
                           public SelectHandler,
                           public DeselectHandler,
                           public SubmitHandler,
                           public CancelHandler,
                           public UpdateSelectedHandler,
                           public IInspectChangeHandler {
    DESCRIBED(PackOpenCardButton, Component)

public:
    Event<> onClick;
    Event<Card3D&, int> onMouseEnter;
    Event<Card3D&> onMouseExit;
    Event<Card3D&, int> onSelected;
    Event<int, bool> onInspectChangeRequested;

    bool MoveOnMouseOver = true;
    // In the space of the parent, which lies upside down for cards from a pack.
    Vector3 moveAmount{0, -0.75f, 0};
    bool Reverse = false;
    bool IsHangerSource = false;

    void SetStartingPosition(const Vector3& startingPosition) { _startingPos = startingPosition; }
    // How far the card sways within a sixtieth of a second.
    void SetAnimDistance(float distance) { _animDistance = distance; }
    Ref<Selectable> GetSelectable();
    // Whether each face of the card can be pointed at.
    bool IsReady() const;

    void SetIsPlayingRevealFx(bool isPlayingRevealFx);
    // Stops the card where it is.
    void SetDisabledOverride() { HoldStill(0); }
    // Puts the card back to its starting position, at rest.
    void Reset();

    void OnMouseClick() override;
    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnSubmit(UiEvent&) override { onClick(); }
    void OnCancel(UiEvent& event) override;
    void OnUpdateSelected(UiEvent& event) override;
    void OnInspectChange(InspectEventData& event) override;

private:
    static constexpr int NoFace = -1;

    void Created() override;
    void EachFrame() override;
    void Disabled() override { StopHoverSound(); }
    void Sway();
    void HoldStill(float seconds);

    void UpdateHoverDetectors();
    Ref<PackOpenCardHoverDetector> AddHoverDetector(SceneObject& face, int index);

    void HandleOnMouseEnter(int face);
    void HandleOnMouseExit();
    void HandleOnInspectChangeRequested(bool wantInspect);
    void FocusCard(int face, bool showHangers);
    void UpdateComponentCardsFocusState(int face);
    void Animate(bool forward);
    void ShowHangers(int face, bool instant = false);
    void PlayMouseOverFx(bool isActive);
    void StopHoverSound();

    Ref<Card3D> _card;
    Ref<BoxCollider> _boxCollider;
    Vector3 _normalColliderSize;
    Vector3 _startingPos;
    float _animDistance = 0.003f;
    float _sway = 0;
    float _swaysFrom = 0;
    Ref<PackOpenCardHoverDetector> _bottomDetector;
    int _currentInspectionIndex = NoFace;
    bool _isFocused = false;
    bool _isPlayingRevealFx = false;
    std::string _hoverSound;
};
