#pragma once

#include <optional>

#include "assets/CardBackAssetManager.h"
#include "engine/Component.h"
#include "engine/input/Collider.h"
#include "engine/ui/UiEvents.h"
#include "store/packs/PackAssetData.h"

class CardMomentum;
struct CardBackData;

// A card pack on the table. The player drags it, or picks it up with a click and puts it down with the next one.
class Pack3D : public Component,
               public MouseHandler,
               public SelectHandler,
               public DeselectHandler,
               public SubmitHandler,
               public CancelHandler,
               public UpdateSelectedHandler {
    DESCRIBED(Pack3D, Component)

public:
    // Raised each time that the player moves the pack. Without a listener it stays where it is.
    Event<Pack3D&> OnPackDrag;
    Event<Pack3D&, bool> OnPackMouseOver;
    // Tells whether the player wants the pack opened where it is.
    Event<bool> OnEndDrag;
    Event<> OnPackClick;

    std::string BundleKey;
    bool IsMouseOver = false;
    bool IsAnimating = false;

    void SetData(const CardPackGroup& packGroup, const Ptr<CardBackData>& cardBackData);
    bool IsLocked() const { return _packGroup.IsLocked; }
    int32_t GetCount() const { return _packGroup.Count; }

    BoxCollider& GetCollider() const { return *_collider; }
    const Vector3& GetSize() const { return _collider->Size(); }
    // What moves while the pack is animated; none for one without animations.
    Ref<::Transform> GetAnimationTransform() const;
    // Where the pointer is, not where the pack is drawn: the pack follows with a delay, and would miss its target.
    Bounds BoundsInHand() const;
    CardMomentum& Momentum() const { return *_momentum; }
    Ref<Selectable> GetSelectable();

    void PlayLockedAnimation() { Animate("OnLocked", "Locked", 1); }
    void PlayOpenAnimation() { Animate("OnOpen", "Open", 1); }
    // The pack is inactive afterwards.
    void PlayExitAnimation() { Animate("OnExit", "Exit", 0.9f, true); }

    void OnMouseOver() override { SetMouseOver(true); }
    void OnMouseExit() override { SetMouseOver(false); }
    void OnMouseDown() override;
    void OnMouseHeld() override;
    void OnMouseClick() override { PickUp(); }
    void OnMouseUp() override;
    void OnMouseCancelled() override;

    void OnSelect(UiEvent&) override { SetMouseOver(true); }
    void OnDeselect(UiEvent&) override { SetMouseOver(false); }
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;
    void OnUpdateSelected(UiEvent& event) override;

private:
    enum class Grip { None, Dragged, Carried };

    void EachFrame() override;
    void Disabled() override;
    void Destroyed() override { ReleaseCardBack(); }

    void ReleaseCardBack();
    static Vector2 Cursor();
    void SetMouseOver(bool isOver);
    void Animate(const char* trigger, const char* state, float until, bool hides = false);
    Routine WaitForAnimation(const char* trigger, const char* state, float until, bool hides);

    void PickUp();
    void Press() { IsLocked() ? PlayLockedAnimation() : OnPackClick(); }
    bool CanMove() const { return _collider->IsEnabled() && OnPackDrag.HasHandlers(); }
    std::optional<Vector3> PointUnderCursor();
    void MovePackToCursor();
    void MovePackToGamepadDirection();
    void StopDraggingFromClick(bool attemptOpen);

    Ref<BoxCollider> _collider;
    Ref<CardMomentum> _momentum;
    Ref<Animator> _openAnimator;
    std::vector<Ref<MeshRenderer>> _cardBacks;
    Ref<SceneObject> _lockIndicator;
    // Units a second.
    float _gamepadMoveSpeed = 70;

    CardPackGroup _packGroup;
    CardBackAssetManager::Receipt _cardBack;
    Grip _grip = Grip::None;
    bool _isLiftedByFinger = false;
    int64_t _pickUpFrame = 0;
    Vector2 _downInputPosition;
    std::optional<Vector3> _hand;
    std::optional<float> _endDragTime;
    RoutineHandle _animation;
};
