/*
 * Turns a card into something that can be pointed at, selected, clicked and inspected, and moves
 * it accordingly. Hover detectors on the card and on its lower half report a face; the handlers
 * pass that on through events and then call FocusCard(), which lifts the card, plays effects and
 * shows hangers. _isFocused and _isPlayingRevealFx decide who may move the card: EachFrame() sways
 * it only when neither is set. Movements start from _startingPos, and HoldStill() must come before
 * another movement so that the sway does not disturb it.
 */
#include "store/packs/PackOpenCardButton.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "cards/hangers/MenuCardHangersManager.h"
#include "collection/cards/DeckCard.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "store/OnTheTable.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(PackOpenCardHoverDetector) {}

// --- The button ---

DESCRIBE(PackOpenCardButton) {}

void PackOpenCardButton::Created() {
    _startingPos = Transform().LocalPosition();
    _swaysFrom = GameTime::Now();
    _card = GetComponent<Card3D>();
    _boxCollider = _card->GetBoxCollider();
    _normalColliderSize = _boxCollider->Size();
    AddHoverDetector(Object(), 0);
}

void PackOpenCardButton::EachFrame() {
    if (_isPlayingRevealFx)
        return;
    UpdateHoverDetectors();
    if (!_isFocused && GameTime::Now() > _swaysFrom)
        Sway();
}

// In steps of the sine. Neighbours sway against each other.
void PackOpenCardButton::Sway() {
    // Grows from 0 to 1 in the first second after _swaysFrom, so the sway starts without a jump:
    // half a second in, it has half its strength.
    const float strength = std::min(GameTime::Now() - _swaysFrom, 1.0f);
    // Minus cosine is the sum of the sine's steps. With a distance of 0.003 the card swings 0.003
    // * 60 = 0.18 to either side, whatever the frame rate.
    const auto wave = static_cast<float>(-std::cos(GameTime::ExactNow()));
    const float sway = wave * _animDistance * 60 * strength * (Reverse ? -1.0f : 1.0f);
    // Moves by the difference from the last offset only, so the sway is added to wherever the card
    // was put.
    Transform().Translate({0, 0, sway - std::exchange(_sway, sway)});
}

// Stops the swaying while something else moves the card to its place.
void PackOpenCardButton::HoldStill(float seconds) {
    Tween::StopAll(Transform());
    _sway = 0;
    _swaysFrom = GameTime::Now() + seconds;
}

Ref<Selectable> PackOpenCardButton::GetSelectable() {
    return OnTheTable::SelectableOf(Object());
}

Ref<PackOpenCardHoverDetector> PackOpenCardButton::AddHoverDetector(SceneObject& face, int index) {
    auto detector = face.AddComponent<PackOpenCardHoverDetector>();
    detector->Index = index;
    detector->onMouseEnter.Add(this, &PackOpenCardButton::HandleOnMouseEnter);
    detector->onMouseExit.Add(this, &PackOpenCardButton::HandleOnMouseExit);
    return detector;
}

// Looked at in each frame because the collider of the lower half comes and goes with the card
// shown. A flipped card keeps the detector it has.
void PackOpenCardButton::UpdateHoverDetectors() {
    if (_card->IsFlipped())
        return;
    Ref<Collider> bottom = _card->GetDoubleCardBottomCollider();
    if (!bottom)
        SceneObject::Destroy(_bottomDetector);
    else if (!_bottomDetector)
        _bottomDetector = AddHoverDetector(bottom->Object(), 1);
}

// A double card needs the second detector and any other card must not have it. After a change of
// card this is false until UpdateHoverDetectors() has caught up.
bool PackOpenCardButton::IsReady() const {
    return _card && _card->ClientCard &&
           _card->ClientCard->HasCardSubtype(CardSubtype::Double) == bool(_bottomDetector);
}

void PackOpenCardButton::SetIsPlayingRevealFx(bool isPlayingRevealFx) {
    // Set before anything else, because Animate() does not move the card while the flag is true.
    _isPlayingRevealFx = isPlayingRevealFx;
    if (isPlayingRevealFx) {
        _isFocused = true;
        HoldStill(0);
        Transform().SetLocalPosition(_startingPos + moveAmount);
    } else if (!_isFocused || _hoverSound.empty()) {
        // Nothing else would let the card down: the pointer has left it during the effect, or never moves it.
        Animate(false);
    }
}

void PackOpenCardButton::Reset() {
    _isFocused = false;
    HoldStill(0);
    Transform().SetLocalPosition(_startingPos);
    StopHoverSound();
}

// --- Pointing at it ---

void PackOpenCardButton::HandleOnMouseEnter(int face) {
    onMouseEnter(*_card, face);
    FocusCard(face, true);
}

void PackOpenCardButton::HandleOnMouseExit() {
    onMouseExit(*_card);
    if (MoveOnMouseOver) {
        Animate(false);
        PlayMouseOverFx(false);
    }
    UpdateComponentCardsFocusState(NoFace);
    if (IsHangerSource)
        DeckCard::HideHangers();
}

void PackOpenCardButton::FocusCard(int face, bool showHangers) {
    // Set before the check for card data, so that even a card without data stops swaying under the
    // pointer.
    _isFocused = true;
    if (!_card->ClientCard || !_card->ClientCard->BaseCard)
        return Log::Warning("PackOpenCardButton.FocusCard() Card data is null");
    if (MoveOnMouseOver) {
        Animate(true);
        PlayMouseOverFx(true);
    }
    if (_card->IsFlipped())
        return;
    if (IsHangerSource && showHangers)
        ShowHangers(face);
    UpdateComponentCardsFocusState(face);
}

void PackOpenCardButton::UpdateComponentCardsFocusState(int face) {
    // Both halves are cleared first, so at most one is in focus, and NoFace leaves none.
    _card->SetFocusTopCard(false);
    _card->SetFocusBottomCard(false);
    if (face == 0)
        _card->SetFocusTopCard(true);
    else if (face == 1)
        _card->SetFocusBottomCard(true);
}

void PackOpenCardButton::Animate(bool forward) {
    // Reckoned from the normal size and not from the present one, so repeated calls do not make
    // the collider grow further.
    _boxCollider->SetSize(_normalColliderSize * (forward ? 1.2f : 1));
    _isFocused = forward;
    // During the reveal effect the card is a child of the effect, and cannot be moved here.
    if (_isPlayingRevealFx)
        return;
    constexpr float Seconds = 0.3f;
    // Must come before the new tween, since it stops all tweens of the card. The sway waits for
    // the same 0.3 seconds and begins when the card has arrived.
    HoldStill(Seconds);
    Tween::LocalPosition(Transform(), forward ? _startingPos + moveAmount : _startingPos,
                         {.Seconds = Seconds, .Curve = Curve::EaseInOut});
}

void PackOpenCardButton::ShowHangers(int face, bool instant) {
    MenuCardHangersManager::Instance()->ShowCardHangers(*_card, face, {.IsInstant = instant});
}

void PackOpenCardButton::PlayMouseOverFx(bool isActive) {
    _card->ToggleGlowType(CardVisualGlowType::PackOpenRevealHover, isActive);
    // Stops the former loop while its name is still known; the name is overwritten below.
    StopHoverSound();
    if (!_card->ClientCard)
        return;
    _card->PlayHintFx(isActive && _card->IsFlipped());
    if (!isActive)
        return;
    bool isLegendary = _card->ClientCard->GetRarity() == CardRarity::Legendary;
    _hoverSound = isLegendary ? "Legendary_Hover_Lp" : "Pack_mouseovercommoncard";
    AudioPlaybackManager::PlayFxSfxAudio(_hoverSound, 0);
}

void PackOpenCardButton::StopHoverSound() {
    // The name is emptied as the sound is stopped, so Reset(), Disabled() and a leaving pointer
    // may all call this in any order.
    if (!_hoverSound.empty())
        AudioPlaybackManager::StopEvent(std::exchange(_hoverSound, {}));
}

void PackOpenCardButton::OnMouseClick() {
    if (!onClick.HasHandlers())
        return;
    if (IsHangerSource)
        ShowHangers(0);
    onClick();
}

// --- Selecting it ---

void PackOpenCardButton::OnSelect(UiEvent&) {
    // The index is NoFace unless the card is being inspected, so plain selection lifts the card
    // without putting either half in focus.
    onSelected(*_card, _currentInspectionIndex);
    FocusCard(_currentInspectionIndex, false);
}

void PackOpenCardButton::OnDeselect(UiEvent&) {
    // Cleared first, because the two calls below report this index and set the focus from it.
    _currentInspectionIndex = NoFace;
    HandleOnInspectChangeRequested(false);
    HandleOnMouseExit();
}

void PackOpenCardButton::OnCancel(UiEvent& event) {
    OnTheTable::PassCancelOn(Object(), event);
}

void PackOpenCardButton::OnInspectChange(InspectEventData& event) {
    _currentInspectionIndex = event.IsInspecting ? 0 : NoFace;
    HandleOnInspectChangeRequested(event.IsInspecting);
}

void PackOpenCardButton::HandleOnInspectChangeRequested(bool wantInspect) {
    onInspectChangeRequested(_currentInspectionIndex, wantInspect);
    if (_card->IsFlipped())
        return;
    if (IsHangerSource && wantInspect)
        ShowHangers(_currentInspectionIndex, true);
    else if (IsHangerSource)
        DeckCard::HideHangers();
    UpdateComponentCardsFocusState(_currentInspectionIndex);
}

void PackOpenCardButton::OnUpdateSelected(UiEvent& event) {
    if (!SettingsManager::UseGamepad() || _currentInspectionIndex == NoFace)
        return;
    // From face 0 a step of 1 leads to face 1 if its detector is active. Steps to -1 or 2 find no
    // face, and the event is then left unused.
    int face = _currentInspectionIndex + InspectionStepThisFrame();
    bool exists = face == 0 || (face == 1 && _bottomDetector && _bottomDetector->Object().IsActive());
    if (face == _currentInspectionIndex || !exists)
        return;
    event.Use();
    _currentInspectionIndex = face;
    HandleOnInspectChangeRequested(true);
}
