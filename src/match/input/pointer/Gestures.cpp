/*
 * Turns the pointer's input of one frame into one command, chosen by the state that the input is
 * in. DuringMulligan and DuringPlay are the ways in; while no gesture is under way, a forced
 * question comes first, then taking a card, then merely looking at one. In that chain None means
 * that a step had nothing to say and the next is asked. The methods leave the state itself alone,
 * but some clear a preview, play a sound or have a choice's interface created, so asking twice in
 * a frame would repeat these effects.
 */
#include "match/input/pointer/Gestures.h"

#include <numbers>

#include "audio/AudioPlaybackManager.h"
#include "engine/GameTime.h"
#include "engine/draw/Screen.h"
#include "match/hud/MatchUI.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/choices/CustomCommandController.h"
#include "match/input/pointer/InputErrors.h"

using enum InputCommandType;

// How far a finger moves on a card of the board before it drags, in pixels.
static constexpr float FingerDragDistance = 50;

// A finger that moves flatter than this slides along the hand.
static bool IsUpward(Vector2 movement) {
    constexpr float Flattest = 10 * std::numbers::pi_v<float> / 180;
    const float angle = std::atan2(movement.y, movement.x);
    // Both sides are measured: a movement of (100, 17) is about 9.6 degrees and slides, (100, 20)
    // and (-100, 20) are steep enough. A negative y gives a negative angle and never counts as
    // upward.
    return angle > Flattest && angle < std::numbers::pi_v<float> - Flattest;
}

// ---- Which question comes first ----

InputCommand Gestures::DuringMulligan() const {
    const Ref<MulliganController> mulligan = _input.Hud().MulliganController;
    // Once the opening hand is minimized or its phase has ended, cards can be looked at, but
    // nothing on this path starts a drag or an action.
    if (mulligan && !mulligan->IsMinimized() && !mulligan->IsPhaseEnded())
        return Mulligan_GenerateInputCommand();
    switch (_state.State) {
        case InputStateType::HandFocus:
            return HandFocus_GenerateCommand_FocusChange();
        case InputStateType::BoardFocus:
            return BoardFocus_GenerateInputCommand_Preview();
        case InputStateType::AvatarFocus:
            return AvatarFocus_GenerateInputCommand();
        // A focus left over from the opening hand has no meaning here any more.
        case InputStateType::MulliganFocus:
            return ClearState;
        default:
            return Default_GenerateInputCommand_Focus();
    }
}

InputCommand Gestures::DuringPlay(bool mayAct, float castDepth) const {
    const bool isPlaying = mayAct && !BoardInput::IsSpectating();
    // A spectator who may act gets None and so keeps a running aim or betrayal choice, while
    // losing the right to act clears it. Dragging is cleared in both cases.
    const InputCommand whileNotPlaying = mayAct ? None : ClearState;
    switch (_state.State) {
        case InputStateType::Discarding:
            return Discarding_GenerateInputCommand();
        case InputStateType::Dragging:
            return isPlaying ? Dragging_GenerateInputCommand() : ClearState;
        case InputStateType::Targeting:
            return isPlaying ? TargetSelection_GenerateInputCommand() : whileNotPlaying;
        case InputStateType::Betraying:
            return isPlaying ? Betraying_GenerateInputCommand() : whileNotPlaying;
        default:
            return WithoutGesture(mayAct, isPlaying, castDepth);
    }
}

InputCommand Gestures::WithoutGesture(bool mayAct, bool isPlaying, float castDepth) const {
    // Asked before the focus states, so a forced question takes over even while a card is focused.
    // It depends on mayAct alone and thus is asked for spectators too.
    InputCommand command = mayAct ? Default_TestForForcedStates() : None;
    if (!command.IsNone())
        return command;
    switch (_state.State) {
        case InputStateType::HandFocus:
            command = isPlaying ? HandFocus_GenerateInputCommand_Drag() : None;
            // Looking is the fallback: only when no drag begins may the focus move on or end.
            return command.IsNone() ? HandFocus_GenerateCommand_FocusChange() : command;
        case InputStateType::BoardFocus:
            command = isPlaying ? BoardFocus_GenerateInputCommand_Action() : None;
            return command.IsNone() ? BoardFocus_GenerateInputCommand_Preview() : command;
        case InputStateType::AvatarFocus:
            return AvatarFocus_GenerateInputCommand();
        default:
            command = isPlaying ? _input.Choices().GenerateInputCommand(_raw, castDepth) : None;
            return command.IsNone() ? Default_GenerateInputCommand_Focus() : command;
    }
}

InputCommand Gestures::Default_TestForForcedStates() const {
    const CommandOffer& offer = _input.Offer();
    const CcgRpc::CardCommandState* question = offer.Shown() ? OnlyCommand(*offer.Shown()) : nullptr;
    if (!question)
        return None;
    // While the card animates the question waits. Nothing is recorded, so it is simply asked again
    // in a later frame. A card that is not found does not hold it back.
    if (Ref<Card3D> card = _input.FindCard(CardNetUid(question->card_net_uid())); card && card->Animating())
        return None;
    if (Has(*question, CardCommand::ChooseTarget))
        return Targeting_Force;
    if (Has(*question, CardCommand::BetrayChoice))
        return Betray_Start;
    // Other questions are answered through their own interface. None is returned so that the usual
    // looking at cards goes on beside it.
    _input.Choices().CreateCommandUi(offer.Shown(), offer.ShownSide());
    return None;
}

// ---- Looking at cards ----

InputCommand Gestures::Mulligan_GenerateInputCommand() const {
    if (!BoardInput::HandFocus_IsValidFocusCard(_raw.cardUnderPointer))
        return ClearState;
    // A press that began on another card neither toggles nor focuses this one; only a hover or a
    // press of its own does.
    const bool wasPressedHere = _raw.cardUnderPointer == _raw.onDownInput.cardUnderPointer;
    if (wasPressedHere && _raw.IsClick())
        return Mulligan_Toggle;
    // The first frame on a card focuses it, and the preview follows once the focus has arrived
    // there.
    if (_raw.cardUnderPointerId == Focus())
        return Mulligan_ShowPreview;
    return wasPressedHere || _raw.IsHovering() ? Mulligan_FocusCard : ClearState;
}

InputCommand Gestures::Default_GenerateInputCommand_Focus() const {
    // A pointer that is already held when it reaches a card does not focus it.
    if (_raw.IsNewPress() || _raw.IsHovering()) {
        const GameZoneName zone = BoardInput::ZoneOf(_raw.cardUnderPointer);
        if (BoardInput::ZoneOf(_raw.avatarCardUnderPointer) == GameZoneName::AvatarBoard)
            return AvatarFocus_Card;
        if (zone == GameZoneName::CreatureBoard || zone == GameZoneName::SupportBoard || zone == GameZoneName::View)
            return BoardFocus_Card;
        if (BoardInput::IsHandTypeZone(zone) && BoardInput::HandFocus_IsValidFocusCard(_raw.cardUnderPointer))
            return HandFocus_Card;
    }
    // Cards are tested before this, so a card that can be focused wins over the interface. Only
    // presses on the bare board lie below.
    if (_raw.isOverUi)
        return None;
    if (_raw.IsHeld())
        return Visual_BoardRuneInput;
    return _raw.touchEvent == TouchEventType::Up_Fast ? User_BoardPress : None;
}

InputCommand Gestures::HandFocus_GenerateCommand_FocusChange() const {
    // A finger keeps the focus by staying down, the mouse by staying over a card that can be
    // focused. In the hand a different card takes the focus over directly.
    if (_raw.isTouch ? !_raw.IsHeld() : !BoardInput::HandFocus_IsValidFocusCard(_raw.cardUnderPointer))
        return ClearState;
    return _raw.cardUnderPointerId != Focus() ? HandFocus_Card : None;
}

InputCommand Gestures::BoardFocus_GenerateInputCommand_Preview() const {
    // Unlike in the hand, a different card under the pointer ends the focus and does not receive
    // it.
    if ((_raw.isTouch && !_raw.IsHeld()) || _raw.cardUnderPointerId != Focus())
        return ClearState;
    return IsPreviewDue(_raw.cardUnderPointer) ? BoardFocus_ShowPreview : None;
}

InputCommand Gestures::AvatarFocus_GenerateInputCommand() const {
    const Ref<Card3D>& avatar = _raw.avatarCardUnderPointer;
    if (!avatar || avatar->NetUid() != Focus())
        return ClearState;
    // The click is tested before the release, because a release that is no click only ends the
    // focus.
    if (_raw.IsClick())
        return BoardInput::IsSpectating() ? ClearState : User_EmotePress;
    if (_raw.IsReleased())
        return ClearState;
    return IsPreviewDue(avatar) ? AvatarFocus_ShowPreview : None;
}

// The time counts from the start of the focus and is unscaled, so a changed game speed does not
// shift it. A card whose preview is already active is not asked for again.
bool Gestures::IsPreviewDue(const Ref<Card3D>& card) const {
    return _state.ActivePreview != card &&
           GameTime::UnscaledNow() - _state.FocusContext.InitialUnscaledTime >= RestInspectionTimeThreshold_;
}

// ---- Taking a card ----

bool Gestures::SlidesAlongHand(const Ref<Card3D>& card) const {
    return _raw.isTouch && BoardInput::ZoneOf(card) == GameZoneName::Hand && _raw.HasMoved() &&
           !IsUpward(_raw.deltaScreenPosition);
}

InputCommand Gestures::HandFocus_GenerateInputCommand_Drag() const {
    const Ref<Card3D> card = _input.FindCard(Focus());
    if (!_input.List() || !card || !BoardInput::BelongsToLocalPlayer(*card) || card->Animating())
        return None;
    // The mouse may also begin with a quick click, after which the card is carried without a held
    // button. A finger has to be down.
    if (!_raw.IsHeld() && (_raw.isTouch || _raw.touchEvent != TouchEventType::Up_Fast))
        return None;
    if (_raw.isTouch) {
        // A sliding finger gets None, which lets the caller move the focus to the next card.
        // Further down HandFocus_KeepFocus prevents just that, and the drag begins only once the
        // finger has left the cards of the hand.
        if (SlidesAlongHand(card))
            return None;
        // On its way up the finger crosses neighbours, which must not take the card's place.
        if (BoardInput::HandFocus_IsValidFocusCard(_raw.cardUnderPointer))
            return BoardInput::ZoneOf(card) == GameZoneName::Hand ? HandFocus_KeepFocus : None;
    }
    if (_input.FindState(Focus()))
        return Drag_Start;
    // The card has no command, so the focus ends along with a guess at the reason.
    return {ClearState, GuessError(card)};
}

InputCommand Gestures::BoardFocus_GenerateInputCommand_Action() const {
    const Ref<Card3D> card = _input.FindCard(Focus());
    if (!_input.List() || !card || !BoardInput::BelongsToLocalPlayer(*card) || card->Animating() ||
        _raw.touchEvent == TouchEventType::None)
        return None;
    const CcgRpc::CardCommandState& state = _input.StateOf(Focus());
    const bool hasAbility = Has(state, CardCommand::ActiveAbility);
    // An ability with card or lane targets is dragged, one without is tapped. A card with an
    // attack and an untargeted ability can do both, and a card with neither is refused.
    const bool isAimed = !state.active_ability_targets().empty() || !state.lane_targets().empty();
    const bool isDragged = Has(state, CardCommand::Attack) || (hasAbility && isAimed);
    const bool isTapped = hasAbility && !isAimed;
    // A lambda, so that the reason is guessed only on the paths that refuse.
    auto refusal = [&] { return InputCommand(ClearState, GuessError(card)); };

    // The length and way of a finger's press tell whether it drags or taps. Those of the mouse count only where the
    // card can do both.
    if (!_raw.isTouch && !(isDragged && isTapped)) {
        if (isDragged)
            return _raw.IsHeld() || _raw.touchEvent == TouchEventType::Up_Fast ? Drag_Start : None;
        if (isTapped)
            return _raw.IsReleased() ? Action_ActivateAbilityNoTarget : None;
        return refusal();
    }
    if (_raw.IsHeld()) {
        // Movement of 30 pixels on the card still waits, 60 pixels drags. Leaving the card counts
        // at once, however short the way.
        if (_raw.DistanceFromPress() <= FingerDragDistance && _raw.cardUnderPointerId == Focus())
            return None;
        return isDragged ? Drag_Start : refusal();
    }
    // A slow release over a card that can be tapped does nothing, so a long look does not set off
    // the ability.
    if (isTapped)
        return _raw.IsClick() ? Action_ActivateAbilityNoTarget : None;
    // A card that can only be dragged, or do nothing, was let go without a drag.
    return _raw.IsReleased() ? refusal() : None;
}

InputErrorType Gestures::GuessError(const Ref<Card3D>& card) const {
    return InputErrors::BestGuessForInputError(_state.State, _raw, card, _input);
}

// ---- Dragging it ----

InputCommand Gestures::Dragging_GenerateInputCommand() const {
    const Ref<Card3D> card = _input.FindCard(Source());
    // The list or the card can go away in the middle of a drag, and then there is nothing left to
    // drop.
    if (!_input.List() || !card || _raw.touchEvent == TouchEventType::Cancel)
        return ClearState;
    if (!IsDragEnding()) {
        if (IsSlidBackIntoHand(card))
            return ClearState;
        return _raw.HasMoved() ? Drag_Move : Drag_ShowPreview;
    }
    // ClearState from here means that no rule applied, so the card goes back, with a sound if it
    // came from the hand and a guess at the reason.
    if (InputCommandType end = EndOfDrag(); end != ClearState)
        return end;
    if (card->IsInHand())
        AudioPlaybackManager::PlayFxSfxAudio("card_returntodeck_1", 0);
    return {ClearState, GuessError(card)};
}

// A short click of the mouse picks the card up, and the next press drops it.
bool Gestures::IsDragEnding() const {
    if (_raw.isTouch)
        return !_raw.IsHeld();
    // The card was picked up by a click and is carried with no button down, so the next event of
    // any kind drops it.
    if (_raw.lastTouchEvent != TouchEventType::Held)
        return _raw.touchEvent != TouchEventType::None;
    // After a hold, a quick release drops the card only when it is far from the press. On a screen
    // 1080 pixels high, 90 pixels keep it carried and 120 drop it.
    const bool isFar = _raw.DistanceFromPress() > static_cast<float>(Screen::Height()) / 10;
    return _raw.touchEvent == TouchEventType::Up_Slow || (_raw.touchEvent == TouchEventType::Up_Fast && isFar);
}

bool Gestures::IsSlidBackIntoHand(const Ref<Card3D>& card) const {
    // The pointer must have left the bounds before, otherwise a drag that has just begun inside
    // the hand would end at once.
    if (!_raw.isTouch || BoardInput::ZoneOf(card) != GameZoneName::Hand || !_state.IsOutsideReturnToHandBounds ||
        !IsPointerInsideReturnToHandBounds(_raw, _input.Board()))
        return false;
    const Ref<IClientGameZone> hand = _input.Board().FindLane(GameZoneName::Hand, PlayerControllerType::Player);
    // If a card in the hand is among the targets, moving back there is aiming and must not end the
    // drag.
    return std::ranges::none_of(_input.StateOf(Source()).play_targets(),
                                [&](int32_t target) { return hand->ContainsCard(target); });
}

InputCommandType Gestures::EndOfDrag() const {
    // A release over a control is not a drop on the board behind it.
    if (_raw.isOverControl)
        return ClearState;
    const Ref<Card3D> card = _input.FindCard(Source());
    return QueryEndOfDragInputCommandType(
        _input.StateOf(Source()), {_input.Board().QueryBoardContext(_raw.worldPosition), _raw.cardUnderPointerId},
        card && card->Animating());
}

// ---- Questions ----

InputCommand Gestures::TargetSelection_GenerateInputCommand() const {
    if (_raw.IsReleased())
        _input.Conductor().ClearCardPreview();
    // Anything but a click, a slow release included, only moves the aim and leaves the targeting
    // open.
    if (!_raw.IsClick())
        return Targeting_Move;
    const InputCommandType end = EndOfTargeting();
    // A click that hits nothing valid yields None together with a guessed error, and the aiming
    // goes on.
    return {end, end == None ? GuessError(_input.FindCard(Source())) : InputErrorType::IET_None};
}

InputCommandType Gestures::EndOfTargeting() const {
    if (_raw.isOverControl)
        return None;
    // Only the card is discarded. The lane or the hand under the pointer can still be chosen
    // through the board context.
    const CardNetUid target =
        TargetingInput_ShouldDropInputToPreventUserMistakes(_raw) ? CardNetUid() : _raw.cardUnderPointerId;
    return QueryEndOfTargetingInputCommandType(_input.StateOf(Source()),
                                               {_input.Board().QueryBoardContext(_raw.worldPosition), target});
}

InputCommand Gestures::Betraying_GenerateInputCommand() const {
    const CcgRpc::CardCommandState* state = _input.FindState(Source());
    if (!state)
        return ClearState;
    // The cards to choose from are read from the ability targets. A click elsewhere falls through
    // to Betray_Move and leaves the choice open.
    if (_raw.IsClick() && Includes(state->active_ability_targets(), _raw.cardUnderPointerId))
        return Betray_Choice;
    if (_raw.isTouch && _raw.IsReleased())
        _input.Conductor().ClearCardPreview();
    return Betray_Move;
}

InputCommand Gestures::Discarding_GenerateInputCommand() const {
    const ::DiscardController& question = *_input.Hud().DiscardController;
    // An open question is answered by its buttons. Where the lane never comes to rest, none opens.
    if (!_input.List() || (_raw.touchEvent == TouchEventType::Cancel && !question.IsOpen()))
        return ClearState;
    // The answer is polled each frame. As long as there is none, a release of the pointer sends
    // Discard_Toggle and everything else waits.
    switch (question.Choice()) {
        case DiscardController::DiscardChoice::Cancel:
            return ClearState;
        case DiscardController::DiscardChoice::Discard:
            return Action_PlayCardWithDiscard;
        default:
            return _raw.IsReleased() ? Discard_Toggle : None;
    }
}
