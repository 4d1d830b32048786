/*
 * Lets the player move a pack over the table and open it, with mouse, finger or gamepad. _grip
 * tells the ways apart: Dragged lasts while the button is held, Carried from one click to the next
 * press. Both raise OnPackDrag before the new target goes to _momentum, and a move that is
 * finished or cancelled ends with OnEndDrag, whose flag asks for opening. Animations run as one
 * routine at a time, which clears IsAnimating when it is through.
 */
#include "store/packs/Pack3D.h"

#include "assets/CardAssetManager.h"
#include "audio/AudioPlaybackManager.h"
#include "cards/CardMomentum.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/motion/Animator.h"
#include "store/OnTheTable.h"
#include "ui/controls/EventSystemUtilities.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"

namespace {

constexpr float WAIT_FOR_RESELECT_TIME = 0.2f;
constexpr float HEIGHT_OFF_GROUND = 5.5f;
// In pixels.
constexpr float DRAG_THRESHHOLD = 25;

const AnimatorNeeds needs("store/Pack", {"Locked", "Open", "Exit"}, {"OnLocked", "OnOpen", "OnExit"});

}  // namespace

DESCRIBE(Pack3D, BundleKey, _collider, _momentum, _openAnimator, _cardBacks, _lockIndicator, _gamepadMoveSpeed);

void Pack3D::SetData(const CardPackGroup& packGroup, const Ptr<CardBackData>& cardBackData) {
    _packGroup = packGroup;
    if (_lockIndicator)
        _lockIndicator->SetActive(IsLocked());
    if (!cardBackData)
        return;
    // _cardBack is overwritten below, so the old one has to be given back first. Without
    // cardBackData the method has already returned, and the old back stays.
    ReleaseCardBack();
    auto show = [this](auto, const Asset<Material>& material) {
        for (const Ref<MeshRenderer>& back : _cardBacks) {
            if (material)
                back->SetSharedMaterial(material);
        }
    };
    _cardBack =
        CardAssetManager::Instance()->CardBackManager->LoadCardback(cardBackData->VisualAsset, Bound(this, show));
}

void Pack3D::ReleaseCardBack() {
    if (auto assets = CardAssetManager::Instance(); assets && assets->CardBackManager)
        assets->CardBackManager->UnloadAsset(_cardBack);
}

Ref<::Transform> Pack3D::GetAnimationTransform() const {
    return _openAnimator ? &_openAnimator->Transform() : nullptr;
}

Ref<Selectable> Pack3D::GetSelectable() {
    return OnTheTable::SelectableOf(Object());
}

void Pack3D::Disabled() {
    _grip = Grip::None;
    IsAnimating = false;
    IsMouseOver = false;
}

// --- Animations ---

void Pack3D::Animate(const char* trigger, const char* state, float until, bool hides) {
    if (!_openAnimator || !Object().IsActive())
        return;
    _openAnimator->SetTrigger(trigger);
    IsAnimating = true;
    // An older routine would clear IsAnimating in the middle of the new animation.
    _animation.Stop();
    _animation = StartRoutine(WaitForAnimation(trigger, state, until, hides));
}

Routine Pack3D::WaitForAnimation(const char* trigger, const char* state, float until, bool hides) {
    co_await _openAnimator->WaitUntilIn(state);
    // The exit passes 0.9 for until and so is over at nine tenths of its state. Leaving the state
    // early ends the wait too.
    while (_openAnimator->IsIn(state) && _openAnimator->Current().NormalisedTime < until)
        co_await NextFrame();
    _openAnimator->ResetTrigger(trigger);
    IsAnimating = false;
    if (hides)
        Object().SetActive(false);
}

// --- The pointer ---

Vector2 Pack3D::Cursor() {
    return Touches::Count() > 0 ? Touches::All().front().Position : Mouse::Position();
}

void Pack3D::SetMouseOver(bool isOver) {
    if (std::exchange(IsMouseOver, isOver) != isOver)
        OnPackMouseOver(*this, isOver);
}

void Pack3D::OnMouseDown() {
    AudioPlaybackManager::PlayFxSfxAudio("ui_button_1", 0);
    _downInputPosition = Cursor();
}

void Pack3D::OnMouseHeld() {
    if (_grip == Grip::Carried || EventSystemUtilities::IsPointerOverUi())
        return;
    if (IsLocked())
        return PlayLockedAnimation();
    // Only the start needs the distance: from (100, 100), a pointer at (110, 110) is about 14
    // pixels away and moves nothing, while one at (115, 120) is 25 away and starts the drag.
    if (_grip == Grip::None && (Cursor() - _downInputPosition).Length() < DRAG_THRESHHOLD)
        return;
    _grip = Grip::Dragged;
    MovePackToCursor();
}

// The pointer may have slipped off the pack by a little since the press.
void Pack3D::OnMouseUp() {
    if (_grip != Grip::Dragged) {
        if (OnPackClick.HasHandlers() && (IsLocked() || !EventSystemUtilities::IsPointerOverUi()))
            Press();
        return;
    }
    // Brings _hand up to date first, so that listeners of OnEndDrag get the place of release from
    // BoundsInHand.
    if (!EventSystemUtilities::IsPointerOverUi())
        MovePackToCursor();
    _grip = Grip::None;
    OnEndDrag(true);
}

void Pack3D::OnMouseCancelled() {
    if (_grip != Grip::Dragged)
        return;
    _grip = Grip::None;
    OnEndDrag(false);
}

void Pack3D::PickUp() {
    // The press that puts a pack down may also arrive as a click. Put down at 10.0 seconds, the
    // pack ignores a click at 10.1 and takes one at 10.3.
    bool wasJustPutDown = _endDragTime && GameTime::Now() - *_endDragTime < WAIT_FOR_RESELECT_TIME;
    if (_grip != Grip::None || wasJustPutDown || IsLocked() || !CanMove())
        return;
    _grip = Grip::Carried;
    _isLiftedByFinger = Touches::Count() > 0;
    _pickUpFrame = GameTime::FrameNumber();
}

void Pack3D::EachFrame() {
    if (_grip != Grip::Carried || !_collider->IsEnabled() || SettingsManager::UseGamepad() ||
        UiInputController::IsCovered(Object()))
        return;
    // A finger that has been lifted leads it nowhere; the next one does.
    if (!_isLiftedByFinger || Touches::Count() > 0)
        MovePackToCursor();
    // The press that picked the pack up must not put it down at once.
    const bool isLater = GameTime::FrameNumber() > _pickUpFrame;
    if (isLater && UiInputController::HearsPress(*this, {MouseButton::Left, MouseButton::Right}))
        StopDraggingFromClick(true);
}

std::optional<Vector3> Pack3D::PointUnderCursor() {
    Ray ray = Camera::Main()->ScreenToRay(Cursor());
    float distance = 0;
    if (!ray.Hits(Plane(Vector3::Up, Vector3::Up * HEIGHT_OFF_GROUND), distance))
        return std::nullopt;
    return ray.At(distance);
}

void Pack3D::MovePackToCursor() {
    if (!CanMove())
        return;
    const auto point = PointUnderCursor();
    // Set before OnPackDrag, so that listeners who ask BoundsInHand get the new place. If the ray
    // misses the plane, the event is still raised but the target stays.
    _hand = point;
    OnPackDrag(*this);
    if (point)
        _momentum->SetTarget(*point);
}

// Shifts the collider's bounds to the hand: with the pack at x = 2 and the hand at x = 5, the
// centre moves by 3. Without a hand, as with the gamepad, the bounds are the collider's own.
Bounds Pack3D::BoundsInHand() const {
    Bounds bounds = _collider->WorldBounds();
    if (_hand)
        bounds.Centre += *_hand - Transform().Position();
    return bounds;
}

void Pack3D::StopDraggingFromClick(bool attemptOpen) {
    _grip = Grip::None;
    _endDragTime = GameTime::Now();
    OnEndDrag(attemptOpen);
}

// --- The gamepad ---

void Pack3D::OnSubmit(UiEvent&) {
    if (!SettingsManager::UseGamepad())
        return;
    if (_grip == Grip::Carried)
        return StopDraggingFromClick(true);
    // PickUp refuses a locked pack, and Press then plays its locked animation. Otherwise Press
    // raises OnPackClick, even if the pack could not be picked up.
    PickUp();
    Press();
}

void Pack3D::OnCancel(UiEvent& event) {
    if (_grip == Grip::Carried && SettingsManager::UseGamepad())
        StopDraggingFromClick(false);
    else
        OnTheTable::PassCancelOn(Object(), event);
}

void Pack3D::OnUpdateSelected(UiEvent& event) {
    if (_grip != Grip::Carried || !SettingsManager::UseGamepad())
        return;
    event.Use();
    MovePackToGamepadDirection();
    GamepadInputManager& gamepad = GamepadInputManager::Instance();
    // The pack is carried here, so OnSubmit puts it down to be opened, and OnCancel puts it down
    // without opening.
    if (gamepad.GetActionThisFrame(GamepadInputManager::ActionType::Confirm))
        OnSubmit(event);
    else if (gamepad.GetActionThisFrame(GamepadInputManager::ActionType::Cancel))
        OnCancel(event);
}

void Pack3D::MovePackToGamepadDirection() {
    constexpr float Height = 5.6f;
    _hand.reset();
    OnPackDrag(*this);
    // With the stick fully tilted and 70 units a second, a frame of 0.02 seconds moves the pack by
    // 1.4.
    Vector2 step = GamepadInputManager::Instance().GetStick() * (_gamepadMoveSpeed * GameTime::Delta());
    Vector3 place = Transform().Position();
    Vector3 target{place.x + step.x, Height, place.z - step.y};
    Vector3 seen = Camera::Main()->WorldToView(target);
    // Each axis is checked alone, so a pack at the edge of the view can still slide along it.
    if (seen.x <= 0 || seen.x >= 1)
        target.x = place.x;
    if (seen.y <= 0 || seen.y >= 1)
        target.z = place.z;
    _momentum->SetTarget(target);
}
