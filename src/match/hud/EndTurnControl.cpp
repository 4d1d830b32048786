/*
 * Runs the button that ends the turn and the opponent's mark beside it. The state that comes in
 * decides which sprite, effect and colour are shown and whether the button can be pressed. Presses
 * arrive by two paths, a plain click and a counted tap, and the player's setting decides which of
 * them raises the event. The times of the turn's start, the main phase and the last press are kept
 * as well, to refuse presses that were begun against the opponent's turn.
 */
#include "match/hud/EndTurnControl.h"

#include <algorithm>

#include "engine/input/InputEvents.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Pointer.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/FirstLook.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/PassingNotices.h"
#include "ui/windows/UiInputController.h"

static constexpr float SecondTapSeconds = 2;
static constexpr float TappedScale = 1.2f;

// Only phones and tablets have a switch for it.
static bool WantsDoubleTap() {
    return PlatformUtils::IsMobilePlatform() && SettingsManager::Instance()->DoubleTapToEndTurn().Value();
}

DESCRIBE(EndTurnControl, _button, _waitingCaption, OpponentEndTurnButton, OpponentEndTurnButtonIcon,
         EndTurnButtonSprites, EndTurnFx, NoMoreMovesFx);

void EndTurnControl::Initialize() {
    _button->OnClick.Add(this, &EndTurnControl::HandleClick);
    // Both handlers stay attached. Each asks for the setting when it is called, so exactly one of
    // them acts on a press, even after the setting changes during a match.
    _button->Object().AddComponent<EventTrigger>()->Add(EventTriggerType::Click,
                                                        [this](PointerEvent& event) { HandleTap(event); });
}

void EndTurnControl::SetState(EndTurnButtonState newState, bool mayAct) {
    using enum EndTurnButtonState;
    if (newState == EndTurnButton_Enabled && !InputEvents::HasFocus())
        PlatformUtils::GameIconRequestUserAttention();
    const bool isOpponents = newState == EndTurnButton_Disabled;
    OpponentEndTurnButton->SetInteractable(isOpponents);
    const ColourSet& colours = OpponentEndTurnButton->Colours();
    OpponentEndTurnButtonIcon->SetColour(isOpponents ? colours.Normal : colours.Disabled);
    // A spectator has nothing to press, and reads whose turn it is.
    const bool isPressable = mayAct && !GameNetworkManager::Instance()->IsSpectating();
    // While the player may not act, an enabled state is shown as disabled but without the flash,
    // because that follows the state that came in.
    ShowButton(isPressable ? newState : EndTurnButton_Disabled, isOpponents);
}

void EndTurnControl::Block() {
    ShowButton(EndTurnButtonState::EndTurnButton_Disabled, true);
}

void EndTurnControl::ShowButton(EndTurnButtonState state, bool flashes) {
    using enum EndTurnButtonState;
    // The order must be that of the sprites in EndTurnButtonSprites, and that list must not be
    // longer than this one.
    constexpr EndTurnButtonState StateOfSprite[] = {EndTurnButton_Enabled, EndTurnButton_Disabled,
                                                    EndTurnButton_NoMoreMoves};
    for (size_t i = 0; i < EndTurnButtonSprites.size(); i++)
        EndTurnButtonSprites[i]->Object().SetActive(StateOfSprite[i] == state);

    // A state that is none of the three leaves the button as it was.
    if (state > EndTurnButton_NoMoreMoves)
        return;
    NoMoreMovesFx->SetActive(state == EndTurnButton_NoMoreMoves);
    // Asked before the button is switched below, so a button that is already dark doesn't flash
    // again.
    if (flashes && _button->IsInteractableSelf()) {
        EndTurnFx->SetActive(true);
        _button->GetComponent<QuorrinButton>()->SetHighlightActive(false);
    }
    _button->SetInteractable(state != EndTurnButton_Disabled);
}

void EndTurnControl::SetWaitingKey(const std::string& key) {
    _waitingCaption->SetKey(key);
    // A press that was meant to hurry the opponent must not end the own turn, which may begin at that moment.
    _button->GetComponent<FirstLook>()->Await();
    _turnBegan = Pointer::SecondsWatched();
    // Until the main phase begins, the time since then counts as minus infinity, so a hurrying
    // press can't pass.
    _mainPhaseBegan = std::numeric_limits<double>::infinity();
}

void EndTurnControl::BeginMainPhase() {
    // The first call of a turn counts; later ones don't move the time.
    _mainPhaseBegan = std::min(_mainPhaseBegan, Pointer::SecondsWatched());
}

void EndTurnControl::EachFrame() {
    if (UiInputController::HearsPress(*this, {MouseButton::Left}))
        _lastPress = Pointer::SecondsWatched();
}

// Such a row of presses goes on for a while. It must not end a turn in which nothing could be played yet.
bool EndTurnControl::AcceptsPress(std::optional<double> pressedHere) const {
    constexpr double LongestPause = 0.6;
    const double now = Pointer::SecondsWatched();
    // Say the turn began at 100 and the earlier press here and the last one heard were both at
    // 99.8. At 100.3 the pause is 0.5 seconds, which is still hurrying; at 100.5 it is 0.7 and the
    // press is accepted.
    const bool isHurrying = pressedHere && *pressedHere <= _turnBegan && now - _lastPress < LongestPause;
    return !isHurrying || now - _mainPhaseBegan >= Pointer::SecondsToReach;
}

void EndTurnControl::SetWaitingCaption(const std::string& localizedText) {
    _waitingCaption->SetLocalizedText(localizedText);
}

void EndTurnControl::HandleClick() {
    if (!WantsDoubleTap())
        OnPressed();
}

void EndTurnControl::HandleTap(const PointerEvent& event) {
    if (!WantsDoubleTap() || !_button->IsInteractable() || event.Button != MouseButton::Left || event.ClickCount > 2)
        return;
    // A second single tap while the routine still waits goes past this branch and ends the turn,
    // so the two taps needn't be a quick double click.
    if (event.ClickCount == 1 && !_endTurnRoutine.IsRunning()) {
        _endTurnRoutine = StartRoutine(WaitForSecondTap());
        return;
    }
    // The stopped routine no longer shrinks the button or queues its reminder, so the scale is set
    // back here.
    _endTurnRoutine.Stop();
    ScaleTo(1);
    OnPressed();
}

Routine EndTurnControl::WaitForSecondTap() {
    ScaleTo(TappedScale);
    co_await WaitSeconds(SecondTapSeconds);
    ScaleTo(1);
    PassingNotices::Instance()->QueueFadeOutPopup(Localized("matchui.endturn.doubletapreminder"));
}

void EndTurnControl::ScaleTo(float scale) {
    Tween::Scale(_button->Transform(), {scale, scale, 1}, {.Seconds = 0.3f, .Curve = Curve::EaseIn});
}
