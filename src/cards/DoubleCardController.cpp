/*
 * Shows a card half that is made from a prefab on demand, and blends its animator between the
 * poses up, down and resting. SetCardData creates the half if there is none, fills it and switches
 * the animator on; Clear destroys it and lets the animator return to rest. Layout and greyscale
 * are remembered, so they can be set before a half exists. EachFrame moves the blend toward the
 * display state while the animator runs.
 */
#include "cards/DoubleCardController.h"

#include "engine/GameTime.h"

DESCRIBE(DoubleCardController, _animSpeed, _cardHalfRoot, _cardHalfAnimator, _cardHalfPrefab);

static constexpr char Blend[] = "Blend";

static float BlendOf(DoubleCardDisplayState state) {
    return state == DoubleCardDisplayState::Up ? 1 : state == DoubleCardDisplayState::Down ? 0 : 0.5f;
}

void DoubleCardController::SetCardData(const Ptr<ClientCard>& clientCard, const Ref<CardSurroundings>& surroundings,
                                       bool autoStopLoadingSpinner) {
    if (!_card3DHalf)
        CreateHalf();
    if (!_card3DHalf)
        return;
    _card3DHalf->SetLayoutStyle(_layoutType);
    _card3DHalf->SetCardAndRefreshVisuals(clientCard, surroundings, {.AutoStopLoadingSpinner = autoStopLoadingSpinner});
    SetCardActive(true);
    SetAnimatorActive(true);
}

void DoubleCardController::CreateHalf() {
    // Without a prefab or a root no half is made, and SetCardData then leaves everything as it is.
    if (!_cardHalfPrefab || !_cardHalfRoot)
        return;
    Ref<SceneObject> half = SceneObject::Copy(_cardHalfPrefab, _cardHalfRoot.Get());
    half->SetName(_cardHalfPrefab->Root().Name());
    _card3DHalf = half->GetComponent<::Card3D>();
    _card3DHalf->ToggleFrontGreyscale(_isGreyScale);
    if (_cardHalfAnimator)
        _cardHalfAnimator->Rebind();
}

void DoubleCardController::Clear() {
    if (!_card3DHalf)
        return;
    // Must be gone at once, so that the Rebind below no longer meets the half.
    SceneObject::DestroyNow(CardHalfInstance());
    if (_cardHalfAnimator)
        _cardHalfAnimator->Rebind();
    SetAnimatorActive(false);
    _displayState = DoubleCardDisplayState::Default;
}

void DoubleCardController::SetLayoutStyle(CardVisualLayoutType layoutType) {
    _layoutType = layoutType;
    if (_card3DHalf)
        _card3DHalf->SetLayoutStyle(layoutType);
}

void DoubleCardController::ToggleFrontGreyscale(bool toggle) {
    _isGreyScale = toggle;
    if (_card3DHalf)
        _card3DHalf->ToggleFrontGreyscale(toggle);
}

void DoubleCardController::SetLoadingSpinnerActive(bool active) {
    if (_card3DHalf)
        _card3DHalf->SetLoadSpinnerEnabled(active);
}

void DoubleCardController::SetCardActive(bool active) {
    if (!_cardHalfRoot)
        return;
    _cardHalfRoot->SetActive(active);
    // A half copied from the prefab may be on another layer than this object.
    if (active)
        _cardHalfRoot->SetLayerOfTree(Object().Layer());
}

void DoubleCardController::SetAnimatorActive(bool active) {
    if (!_cardHalfAnimator)
        return;
    // Drops a pending StopAnimatorAfterThisFrame, which would otherwise disable an animator that
    // was switched on again in the same frame.
    StopAllRoutines();
    if (active)
        return _cardHalfAnimator->SetEnabled(true);
    _cardHalfAnimator->SetFloat(Blend, BlendOf(DoubleCardDisplayState::Default));
    // An inactive or destroyed object cannot run the routine, so the animator is then disabled
    // directly.
    if (Object().IsActive() && !IsDestroyed())
        StartRoutine(StopAnimatorAfterThisFrame());
    else
        _cardHalfAnimator->SetEnabled(false);
}

// The animator still has to show the resting pose.
Routine DoubleCardController::StopAnimatorAfterThisFrame() {
    co_await EndOfFrame();
    _cardHalfAnimator->SetEnabled(false);
}

void DoubleCardController::EachFrame() {
    if (!_card3DHalf || !_cardHalfAnimator || !_cardHalfAnimator->IsEnabled())
        return;
    // Covers a share of the remaining way, so it slows near the goal: at _animSpeed 10 and 0.02
    // seconds a frame, going up from 0.5 gives 0.6, then 0.68.
    _cardHalfAnimator->SetFloat(
        Blend, Lerp(_cardHalfAnimator->Float(Blend), BlendOf(_displayState), GameTime::Delta() * _animSpeed));
}
