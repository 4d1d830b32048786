/*
 * Runs the pointer's part of a match, one frame at a time. Update samples the pointer, has the
 * frame read as a single command, carries that out and refreshes the links between cards when the
 * pointer has moved to another one. Buttons do not act when clicked: they wait in a single slot
 * until a frame takes them. The gesture's progress lives in the input state, which commands
 * advance and ClearState resets together with the display.
 */
#include "match/input/pointer/PointerInput.h"

#include "base/Format.h"
#include "cards/ScreenRects.h"
#include "engine/GameTime.h"
#include "engine/draw/Screen.h"
#include "engine/gui/Gui.h"
#include "match/hud/MatchUI.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/hud/prompts/ErrorMessageController.h"
#include "match/input/choices/CustomCommandController.h"
#include "match/input/pointer/InputErrors.h"
#include "ui/neighbours/Tutorial.h"

using Type = InputCommandType;

// These only open or close lists of cards, so they pass both when clicked and when carried out,
// without asking whether the player may act.
static bool IsInputCommandAlwaysAllowed(InputCommandType command) {
    return command == Type::Action_DisplayPlayerGraveyard || command == Type::Action_DisplayOpponentGraveyard ||
           command == Type::Action_HideGenericCardList;
}

static bool IsDeckIcon(InputCommandType command) {
    return command == Type::Action_PlayerDeck || command == Type::Action_OpponentDeck;
}

// The states in which the pointer merely rests on a card. Update may drop them on a press
// elsewhere, whereas a drag or a search for a target must survive such a press.
static bool IsFocus(InputStateType state) {
    return state == InputStateType::HandFocus || state == InputStateType::BoardFocus ||
           state == InputStateType::AvatarFocus;
}

// ---- The frame ----

void PointerInput::Update() {
    const std::vector<Ref<Card3D>> cards = _input.Board().GatherAllCards();
    // The previous sample goes in as well as the board. What can be hit depends on the state
    // before this frame's command, so the sample must be taken before anything is carried out.
    _rawInput = CollectRawInput(_rawInput, _input.Board(), FindWhatCanBeHit(cards), _range);

    // In a long frame the pointer may have left the focused card and pressed another one.
    if (_rawInput.IsNewPress() && IsFocus(State()) && !_rawInput.IsOn(_inputState.FocusContext.FocusCardId))
        ClearState();
    // The command is chosen completely before it is carried out, because carrying it out may
    // change the state that the choice was read from.
    CarryOut(ChooseCommand());
    OfferToDeclineBetrayPlay();

    // The exchange stores the new id and yields the old one, so the links are updated only in
    // frames where the card under the pointer differs from the last.
    if (std::exchange(_lastCardUnderPointerId, _rawInput.cardUnderPointerId) != _rawInput.cardUnderPointerId)
        _input.Conductor().UpdateLinks(_rawInput.cardUnderPointerId, cards);
}

// While dragging or looking for a target only targetable cards are handed to the hit test, so that
// other cards are not reported as being under the pointer.
std::vector<Ref<Card3D>> PointerInput::FindWhatCanBeHit(const std::vector<Ref<Card3D>>& cards) const {
    switch (State()) {
        case InputStateType::Dragging:
        case InputStateType::Targeting:
            return _input.Board().GatherAllTargetableCards(_input.Conductor().HasSequenceInProgress());
        default:
            return cards;
    }
}

// Spectators pass only while an offer is shown and no sequence is running. For a player the board
// input decides.
bool PointerInput::MayAct() const {
    if (BoardInput::IsSpectating())
        return _input.Offer().Shown() && !_input.Conductor().HasSequenceInProgress();
    return _input.CanLocalPlayerTakeAction();
}

// Picks one command for the frame. The mulligan comes before everything else, then a waiting
// button, then the pointer's gesture. A frame that takes a button does not read the gesture at
// all.
InputCommand PointerInput::ChooseCommand() {
    if (_input.IsWaitingOnMulliganDecision())
        return Read().DuringMulligan();
    // In a long frame a card may be dropped and a button pressed after it. The button then waits for its turn.
    const bool isFirst = _rawInput.laterChanges.empty();
    // Taking the button also empties the slot, so a click is tried once and is not repeated if it
    // is refused below.
    const InputCommandType button = isFirst ? std::exchange(_buttonCommand, Type::None) : Type::None;
    if (button == Type::None)
        return Read().DuringPlay(MayAct(), _range.MaxDistance);
    // Checked again although the click was accepted, because the button may have waited and the
    // turn or the offer may have changed since.
    const bool isAllowed = IsInputCommandAlwaysAllowed(button) || (MayAct() && AcceptsButton(button));
    // TryEndTurnButtonPress is reached only for an end of turn that is allowed. If it refuses, the
    // frame does nothing.
    return isAllowed && (button != Type::Action_EndTurn || _input.TryEndTurnButtonPress()) ? button : Type::None;
}

// The error and the command are independent: a command of type None can still bring a message to
// the player.
void PointerInput::CarryOut(const InputCommand& command) {
    if (command.ErrorCode != InputErrorType::IET_None)
        ErrorMessageController::Instance()->DisplayErrorMessage(command.ErrorCode);
    ExecuteInputCommand(command.Type);
}

// Cases that return leave the state to the method they call, since the gesture goes on or has just
// been set up. Cases that break have finished it and reach the ClearState at the end.
void PointerInput::ExecuteInputCommand(InputCommandType command) {
    switch (command) {
        case Type::None:
        case Type::HandFocus_KeepFocus:
            return;
        case Type::ClearState:
            return ClearState();

        case Type::HandFocus_Card:
            return HandFocus_Card();
        case Type::BoardFocus_Card:
            return BoardFocus_Card();
        case Type::BoardFocus_ShowPreview:
            return ShowPreview({.SourceCard = _rawInput.cardUnderPointer});
        case Type::AvatarFocus_Card:
            // Cleared first, so that nothing of an earlier focus or preview remains in the new
            // one.
            ClearState();
            return FocusOn(InputStateType::AvatarFocus, _rawInput.avatarCardUnderPointer->NetUid());
        case Type::AvatarFocus_ShowPreview:
            return ShowPreview({.SourceCard = _rawInput.avatarCardUnderPointer});
        case Type::Mulligan_FocusCard:
            return Mulligan_FocusCard();
        case Type::Mulligan_ShowPreview:
            return Mulligan_ShowPreview();
        case Type::Mulligan_Toggle:
            return Mulligan_Toggle();

        case Type::Drag_Start:
            return Drag_Start();
        case Type::Drag_Move:
            return Drag_Move();
        case Type::Drag_ShowPreview:
            if (!IsCarried(_input.StateOf(Source())))
                DragTarget_ShowPreview();
            return;
        case Type::Targeting_Force:
            return Targeting_Force();
        case Type::Targeting_Start:
            return Targeting_Start();
        case Type::Targeting_Move:
            return Targeting_Move();
        case Type::Betray_Start:
            return Betray_Start();
        case Type::Betray_Move:
            return DragTarget_ShowPreview();
        case Type::Discard_Start:
            return Discard_Start();
        case Type::Discard_Toggle:
            return Discard_Toggle();

        case Type::Visual_BoardRuneInput:
            return _input.Conductor().UpdateRuneWaveInputController(_rawInput.screenPosition);
        case Type::User_EmotePress:
            return User_EmotePress();
        case Type::User_BoardPress:
            return _input.Hud().OnBoardPress();

        case Type::Action_DisplayPlayerGraveyard:
            DisplayGraveyard(PlayerControllerType::Player);
            break;
        case Type::Action_DisplayOpponentGraveyard:
            DisplayGraveyard(PlayerControllerType::Opponent);
            break;
        case Type::Action_PlayerDeck:
            _input.Choices().HandleOnDeckIconClicked(PlayerControllerType::Player);
            break;
        case Type::Action_OpponentDeck:
            _input.Choices().HandleOnDeckIconClicked(PlayerControllerType::Opponent);
            break;
        case Type::Action_HideGenericCardList:
            _input.Conductor().HideGenericCardPicker();
            break;
        default:
            // Whatever has no case above is sent as a decision, including Action_EndTurn and
            // Action_UseRing. A new command that is not a decision therefore needs a case of its
            // own.
            SendDecision(command);
    }
    ClearState();
}

void PointerInput::DisplayGraveyard(PlayerControllerType side) {
    const CommandOffer& offer = _input.Offer();
    // The card picker gets the click first, along with the offer that is shown. The graveyard list
    // is toggled only if the picker did not handle it.
    if (!_input.Choices().HandleOnCardPickerIconClicked(side, offer.Shown(), offer.ShownSide()))
        _input.ToggleGraveyardList(side);
}

void PointerInput::User_EmotePress() {
    // The avatar is dereferenced unchecked, so this command may be given only in a frame that has
    // an avatar under the pointer. The player's own opens the emotes, the other one leads to
    // muting.
    if (BoardInput::BelongsToLocalPlayer(*_rawInput.avatarCardUnderPointer))
        return _input.Hud().ToggleUserEmotesWin();
    _input.ToggleMuteChoice();
}

// ---- From outside ----

void PointerInput::OnButtonActionClicked(InputCommandType command) {
    // Only remembers the click; the next Update that is free to take it acts on it. There is one
    // slot, so a second accepted click before then replaces the first, and a refused click leaves
    // the slot as it was.
    if (IsInputCommandAlwaysAllowed(command) || AcceptsButton(command))
        _buttonCommand = command;
}

// Used both at the click and when the button is carried out, so it must not change anything.
bool PointerInput::AcceptsButton(InputCommandType command) const {
    if (BoardInput::IsSpectating())
        return IsDeckIcon(command) && _input.Offer().Shown();
    if (!_input.CanLocalPlayerTakeAction())
        return false;
    // An unfinished discard blocks ending the turn and using the ring, but not declining, which
    // may be the answer to the question being asked.
    const bool isDiscarding = State() == InputStateType::Discarding;
    switch (command) {
        case Type::Action_EndTurn:
            return !isDiscarding && _input.IsValidCardCommand(CardCommand::EndTurn);
        case Type::Action_UseRing:
            return !isDiscarding && _input.IsValidCardCommand(CardCommand::UseRing);
        case Type::Action_DeclineToPlay:
            return _input.IsValidCardCommand(CardCommand::DeclineToPlay);
        case Type::Action_DeclineToBetray:
            // Declining has no entry of its own in the list: it is open whenever the betray choice
            // is.
            return _input.IsValidCardCommand(CardCommand::BetrayChoice);
        default:
            return IsDeckIcon(command);
    }
}

// Resets the display and the gesture together, so that neither outlives the other. The pointer's
// sample and a waiting button are left alone.
void PointerInput::ClearState() {
    _input.SetUiToIdleState();
    _inputState = {};
}

// Also forgets the last sample, so the next frame is not compared with a press or position from
// before the restart.
void PointerInput::Restart() {
    ClearState();
    _rawInput = {};
}

// True while a decision is in the making. Focus, previews and the mulligan do not count.
bool PointerInput::IsAnswering() const {
    return State() == InputStateType::Dragging || State() == InputStateType::Discarding ||
           State() == InputStateType::Targeting || State() == InputStateType::Betraying;
}

// ---- For developers ----

void PointerInput::DrawOverlay() const {
    constexpr float Width = 400, Height = 500;
    // A missing card gives an empty text, so its line shows the name alone.
    auto uidOf = [](const Ref<Card3D>& card) { return card ? ToString(card->NetUid()) : ""; };
    auto textOf = [](const Vector3& point) { return Format("({0:0.0}, {1:0.0}, {2:0.0})", point.x, point.y, point.z); };
    auto secondsOf = [](double time) { return Format("{0:0.00}", time); };
    // These have a line only while they are empty.
    auto ifNone = [](bool isThere, const char* name) { return std::pair(isThere ? "" : name, std::string()); };
    const RawOnDownInput& press = _rawInput.onDownInput;
    // The enlarged card has no collider that a ray could hit.
    const Ref<Card3D> enlarged = _input.Board().FindEnlargedCard();
    // Stays empty without an enlarged card or without a rectangle for it, and the pointer then
    // counts as not being on it.
    const auto seen = enlarged ? ScreenRects::Of(*enlarged->CardUI->CardBaseMeshRenderer) : std::nullopt;
    const bool isOnEnlarged = seen && seen->Contains(_rawInput.screenPosition);
    // The names are printed as they stand. screenPosition and cardUnderPointer occur twice: first
    // for the present frame, then, after frameTime, for the press.
    const std::pair<const char*, std::string> lines[] = {
        {"screenPosition", textOf(Vector3(_rawInput.screenPosition))},
        {"worldPosition", textOf(_rawInput.worldPosition)},
        {"dragCardPosition", textOf(_rawInput.dragCardPosition)},
        // The log's entries are no cards that a pointer could hit.
        {"logEntryUnderPointer", ""},
        {"cardUnderPointer", uidOf(_rawInput.cardUnderPointer)},
        {"doubleCardHalfUnderPointer", uidOf(_rawInput.doubleCardHalfUnderPointer)},
        {"inspectionCardUnderPointer", uidOf(isOnEnlarged ? enlarged : nullptr)},
        {"avatarCardUnderPointer", uidOf(_rawInput.avatarCardUnderPointer)},
        {"cardUnderPointerId", ToString(_rawInput.cardUnderPointerId)},
        {"deltaScreenDistance", Format("{0:0.0}", _rawInput.deltaScreenPosition.Length())},
        {"deltaScreenPosition", textOf(Vector3(_rawInput.deltaScreenPosition))},
        {"frameTime", secondsOf(press.frameTime)},
        {"screenPosition", textOf(Vector3(press.screenPosition))},
        {"cardUnderPointer", uidOf(press.cardUnderPointer)},
        ifNone(_input.List(), "_commandList"),
        ifNone(BoardInput::IsSpectating() && _input.Offer().Shown(), "_spectatorCommandStates"),
        {"FocusCardId", ToString(_inputState.FocusContext.FocusCardId)},
        {"InitialUnscaledTime", secondsOf(_inputState.FocusContext.InitialUnscaledTime)},
        {"SourceCardId", ToString(Source())},
        {"EquipCardId", ToString(_inputState.CommandContext.EquipCardId)},
        {"SourceCard", uidOf(_inputState.ActivePreview)},
        {"SourceDoubleCardHalf", uidOf(_inputState.ActivePreviewHalf)},
        ifNone(_visualizer.IsShowing(), "_visualizationState"),
        {"_lastCardUnderPointerId", ToString(_lastCardUnderPointerId)},
        {"_secretChoiceHideTime", secondsOf(_visualizer.SecretChoiceHideTime())},
    };
    // As one text, because labels of their own need more height than there is.
    std::string text;
    for (const auto& [name, value] : lines) {
        // An empty name marks a line to leave out, as ifNone returns when the thing is there.
        if (*name)
            text += Format("{0} {1}\n", name, value);
    }
    // Keeps the box at the right edge whatever the width of the screen: at 1920 it starts at 1920
    // - 400 = 1520.
    Gui::Area area({static_cast<float>(Screen::Width()) - Width, 0, Width, Height}, "box");
    Gui::Label(text);
}
