/*
 * Carries out the gamepad's commands: it moves the cursor, opens and ends choices, and hands the
 * finished decisions to BoardInput. Execute deals with cursor, lists and marks, and passes the
 * rest to Decide. The state of a choice lies in _selected.Context, which BeginChoice fills and
 * EndChoice clears; the Commander reads it to interpret the next press. FollowCommandList keeps
 * this in step with the host: a new revision ends the old choice, and a question that the host
 * insists on starts a forced one.
 */
#include "match/input/gamepad/Executor.h"

#include "base/Format.h"
#include "base/Log.h"
#include "match/board/BoardState.h"
#include "match/board/targeting/TargetingInputController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/choices/CustomCommandController.h"
#include "match/input/gamepad/CursorSearch.h"
#include "ui/neighbours/Tutorial.h"

namespace GamepadBoardInput {

using namespace BoardLaneMaskUtilities;
using Bit = BoardLaneMask::Bit;
using Session = GameNetworkManager;
using Type = CommandType;

namespace {

// The lanes that a card is aimed at, or else those that it may be played into.
BoardLaneMask ConvertLaneTargetsToMask(const CcgRpc::CardCommandState& state) {
    // Without aims the host's mask of playable lanes is used as it stands.
    if (state.lane_targets().empty())
        return {state.valid_board_lanes()};
    BoardLaneMask mask;
    for (Bit lane : {Bit::MyLeft, Bit::MyRight, Bit::OtherLeft, Bit::OtherRight}) {
        const bool isLeft = lane == Bit::MyLeft || lane == Bit::OtherLeft;
        // A lane counts when it is named itself or through its side: ALL_LEFT_LANES alone sets
        // MyLeft and OtherLeft.
        if (TargetsLane(state, ConvertBitToLaneTarget(lane)) ||
            TargetsLane(state, isLeft ? CcgRpc::ALL_LEFT_LANES : CcgRpc::ALL_RIGHT_LANES))
            AddLaneToMask(mask, lane);
    }
    return mask;
}

bool IsLaneFull(Bit lane, const CcgRpc::CardCommandState& state) {
    return IsLaneSet({state.full_board_lanes()}, lane);
}

// The first target is marked from the start, so Confirm works without a move. With no targets the
// id 0 takes its place.
SelectionContext ChoiceOfTarget(ContextType type, CardNetUid card, const CardUids& targets) {
    return {.Type = type,
            .Payload = {card, CardNetUid(targets.empty() ? 0 : targets[0])},
            .ValidTargets = {targets.begin(), targets.end()}};
}

SelectionContext ChoiceOfLane(ContextType type, CardNetUid card, BoardLaneMask lanes) {
    return {.Type = type, .Payload = {.Card = card, .Lane = FindFirstSet(lanes)}, .ValidLanes = lanes};
}

}  // namespace

void Executor::Execute(const Command& command) {
    const ActionPayload& payload = command.Payload;
    SelectionContext& choice = _selected.Context;
    MatchUI& hud = _input.Hud();
    switch (command.Type) {
        case Type::None:
            return;
        case Type::Cursor_Refresh:
            return MoveCursor(_selected.Cursor, {.KeepsPreview = true});
        case Type::Cursor_Move:
            // Must come before MoveCursor, which overwrites the cursor. The entry is kept under
            // the zone being left, where FindIdleSelection looks it up when that zone has run
            // empty.
            _memory[_selected.Cursor.Zone] = _selected.Cursor;
            return MoveCursor(command.Cursor, {.RenewsGlows = true});
        case Type::Context_Cancel:
            return EndChoice();

        case Type::ListPickerToggle_MyCemetery:
            return _input.ToggleGraveyardList(PlayerControllerType::Player);
        case Type::ListPickerToggle_OtherCemetery:
            return _input.ToggleGraveyardList(PlayerControllerType::Opponent);
        case Type::ListPicker_Hide:
            return _input.Conductor().HideGenericCardPicker();
        case Type::ListPicker_MoveFocusUp:
            return hud.ListPicker_MoveFocusUp();
        case Type::ListPicker_MoveFocusDown:
            return hud.ListPicker_MoveFocusDown();
        case Type::ListPicker_EnsureFocusIsValid:
            return hud.ListPicker_EnsureFocusIsValid();

        case Type::Cursor_Move_Mulligan:
            // Moves the cursor of the mulligan, which is separate from the one on the board, and
            // then shares the refresh.
            choice.Cursor = command.Cursor;
            [[fallthrough]];
        case Type::Cursor_Refresh_Mulligan:
            return FocusMulliganCard();
        case Type::Mulligan_Toggle:
            if (const Ref<Card3D> card = _input.FindCard(payload.Card); card && hud.MulliganController)
                hud.MulliganController->ToggleMulliganCard(card);
            return;
        case Type::Mulligan_Advance:
            if (hud.MulliganController)
                hud.MulliganController->OnMulliganConfirmed();
            _input.InvalidateCommandList();
            return EndChoice();

        case Type::Hand_PlayCard:
            if (const CcgRpc::CardCommandState* state = _input.FindState(payload.Card))
                ExecuteCommand_PlayCard(*state, false);
            return;
        case Type::Board_ChooseTarget:
            return Board_ChooseTarget(payload.Card);
        case Type::Support_Ability:
            return Support_Ability(payload.Card);
        case Type::Lane_Select:
        case Type::Target_Select:
            // Target and lane are both replaced, so marking a lane drops the marked target and the
            // other way round. The card that acts stays.
            choice.Payload = {choice.Payload.Card, payload.Target, payload.Lane};
            return HighlightValidCardsAndLanes();
        case Type::Discard_Select:
            choice.Payload.Target = payload.Target;
            return hud.DiscardController->ToggleDiscardCard(_input.FindCard(payload.Target));
        default:
            return Decide(command);
    }
}

void Executor::Decide(const Command& command) {
    // Binds by the order of declaration, so the fields of ActionPayload must stay card, target,
    // lane.
    const auto [card, target, lane] = command.Payload;
    switch (command.Type) {
        case Type::Action_EndTurn:
            if (_input.TryEndTurnButtonPress())
                _input.Action_EndTurn();
            return;
        case Type::Action_UseRing:
            return _input.Decide(&Session::UseRing);
        case Type::Action_Decline:
            // A declined betrayal must name its card, which is taken from the context since the
            // decline command is made without one.
            if (_selected.Context.Type == ContextType::Forced_BetrayChoice)
                return _input.Decide(&Session::BetrayDecline, _selected.Context.Payload.Card);
            return _input.Decide(&Session::DeclineDecision);
        case Type::Action_Play_Lane:
            return Action_Play_Lane(command.Payload);
        case Type::Action_PlayWithDiscard_Lane:
            // Here the target is the card to discard; its controller is told before the play is
            // sent.
            _input.Hud().DiscardController->OnDiscardConfirmed();
            return _input.Decide(&Session::PlayCardWithDiscard, card, target,
                                 static_cast<int32_t>(ConvertBitToIndex(lane)), 0);
        case Type::Action_Play_Hand:
            return _input.Decide(&Session::PlayCardToHand, card);
        case Type::Action_Play_Target:
            // ExecuteCommand_PlayCard merges equip and play targets into one list; this test parts
            // them again, and equipping wins for a target in both.
            if (Includes(_input.StateOf(card).equip_targets(), target))
                return _input.Decide(&Session::PlayEquipCard, card, target);
            return _input.Decide(&Session::PlayInstantCardWithTarget, card, target);
        case Type::Action_Ability_Lane:
            return _input.Decide(&Session::ActivateAbilityOnLane, card, ConvertBitToLaneTarget(lane));
        case Type::Action_Ability_Target:
            return _input.Decide(&Session::ActivateAbilityWithTarget, card, target);
        case Type::Action_Attack_Target:
            return _input.AttackCard(card, target);
        case Type::Action_Betray_Choice:
            return _input.Decide(&Session::BetrayChoice, card, target);
        case Type::Action_Custom_Complete:
            return _input.AnswerCustomChoice();
        default:
            Log::Warning("Unhandled gamepad input command type: " + ToString(command.Type));
    }
}

// ---- The cursor ----

void Executor::MoveCursor(const Cursor& to, BoardInput::IdleOptions idle) {
    _selected.Cursor = to;
    _input.SetUiToIdleState(idle);
    if (to.Zone != InputZone::MyHand)
        return _input.Board().Highlights.HighlightGamepadSelection(to.Card);
    if (Ref<Card3D> card = _input.FindCard(to.Card)) {
        card->UpdateCardDragSettings({.UseAnimator = false, .UseShadows = false});
        // The opening hand still lies on its stage, where a raised card would darken the others.
        card->UseHalfHandPreview = card->IsInRow();
    }
}

// ---- Choices that the host forces ----

void Executor::FollowCommandList() {
    // The exchange stores the new revision while comparing the old one, so a change ends the
    // choice once. Its targets came from the old list and may no longer hold.
    if (std::exchange(_listRevision, _input.Offer().Revision()) != _input.Offer().Revision())
        EndChoice();
    // A forced choice that already runs isn't rebuilt on later calls, which would throw away the
    // player's marks.
    if (_selected.Context.Forced || !_input.List() || !_input.CanLocalPlayerTakeAction())
        return;
    if (_input.IsWaitingOnMulliganDecision())
        return ForceMulligan();
    if (const CcgRpc::CardCommandState* question = OnlyCommand(*_input.Offer().Shown()))
        ForceChoice(*question);
}

void Executor::ForceMulligan() {
    const Ref<IClientGameZone> hand = _input.Board().FindLane(GameZoneName::Hand, PlayerControllerType::Player);
    const Ref<Card3D> first = hand ? hand->FindCardAtPosition(0) : nullptr;
    // Set directly instead of through BeginChoice, so no cancel command is put in and no lanes
    // light up. With an empty hand the cursor holds no card, and a later Idle press looks for one.
    _selected.Context = {.Type = ContextType::Forced_Mulligan,
                         .Forced = true,
                         .Cursor = {.Zone = InputZone::MyHand, .Card = first ? first->NetUid() : CardNetUid()}};
    FocusMulliganCard();
}

// The stage of the opening hand may be missing.
void Executor::FocusMulliganCard() const {
    const Ref<MulliganController> stage = _input.Hud().MulliganController;
    if (const Ref<Card3D> card = _input.FindCard(_selected.Context.Cursor.Card); card && stage)
        stage->MulliganFocusCard(card);
}

void Executor::ForceChoice(const CcgRpc::CardCommandState& question) {
    const CardNetUid card(question.card_net_uid());
    const bool isWaitingCard =
        Has(question, CardCommand::BetrayPlay) || BoardInput::ZoneOf(_input.FindCard(card)) == GameZoneName::Prophecy;
    // Cancel declines if the host allows it, or else does nothing; two branches below replace
    // this.
    Command cancel = Has(question, CardCommand::DeclineToPlay) ? Command::DeclineToPlay() : Command::None();
    if (Has(question, CardCommand::ChooseTarget)) {
        const CardNetUid source = ShownSourceOf(question);
        const BoardLaneMask lanes = ConvertLaneTargetsToMask(question);
        // Lanes win: targets are offered when the question has no lanes.
        BeginChoice(AreAnyLanesSet(lanes)
                        ? ChoiceOfLane(ContextType::Forced_Lane, source, lanes)
                        : ChoiceOfTarget(ContextType::Forced_Target, source, question.active_ability_targets()));
        if (Has(question, CardCommand::DeclineToPlay))
            _input.ShowTargetPrompt(question, source, nullptr);
    } else if (Has(question, CardCommand::BetrayChoice)) {
        BeginChoice(ChoiceOfTarget(ContextType::Forced_BetrayChoice, card, question.active_ability_targets()));
        _input.ShowBetrayPrompt(question, nullptr);
        cancel = Command::DeclineToPlay();
    } else if (_input.Choices().CreateCommandUi(_input.Offer().Shown(), PlayerControllerType::Player)) {
        // The type is enough, because the Commander passes the presses of a custom choice on to
        // its controller.
        BeginChoice({ContextType::Forced_Custom});
    } else if (isWaitingCard) {
        // Forced, so this always begins a choice, even for a card without lanes or targets.
        ExecuteCommand_PlayCard(question, true);
        if (Has(question, CardCommand::PlayToHand))
            cancel = Command::PlayToHand(card);
        else if (Has(question, CardCommand::DeclineToPlay))
            _input.ShowTargetPrompt(question, card, nullptr);
    } else {
        // None of the forced kinds, so the command is left to free play.
        return;
    }
    // These must follow BeginChoice, which resets the context and sets CancelContext; left so,
    // Cancel would end a choice that the host still waits for.
    _selected.Context.Forced = true;
    _selected.Context.CancelCommand = cancel;
}

// ---- Choices ----

void Executor::BeginChoice(SelectionContext choice) {
    EndChoice();
    _selected.Context = std::move(choice);
    _selected.Context.CancelCommand = Command::CancelContext();
    HighlightValidCardsAndLanes();
}

void Executor::EndChoice() {
    // Resets Forced too, so FollowCommandList may force the question anew.
    _selected.Context = {};
    _input.SetUiToIdleState({.RenewsGlows = true});
}

void Executor::Board_ChooseTarget(CardNetUid card) {
    const CcgRpc::CardCommandState& state = _input.StateOf(card);
    // Attack targets win; the ability is used when there are none.
    if (state.attack_targets().empty())
        return Support_Ability(card);
    // The tutorial can refuse the attack. The list must exist, as it is dereferenced without a
    // test.
    if (Tutorial::Get().TryBoardStartTargetingDrag(*_input.List()))
        BeginChoice(ChoiceOfTarget(ContextType::Attack_Target, card, state.attack_targets()));
}

void Executor::Support_Ability(CardNetUid card) {
    const CcgRpc::CardCommandState& state = _input.StateOf(card);
    if (!Has(state, CardCommand::ActiveAbility))
        return;
    if (!state.active_ability_targets().empty())
        BeginChoice(ChoiceOfTarget(ContextType::Ability_Target, card, state.active_ability_targets()));
    else if (!state.lane_targets().empty())
        BeginChoice(ChoiceOfLane(ContextType::Ability_Lane, card, ConvertLaneTargetsToMask(state)));
    else
        _input.ActivateAbilityNoTarget(_input.FindCard(card));
}

// A card that the host forces waits for its confirmation also without an aim, because it may be refused.
void Executor::ExecuteCommand_PlayCard(const CcgRpc::CardCommandState& state, bool isForced) {
    const CardNetUid card(state.card_net_uid());
    Tutorial::Get().OnSetDragCard(_input.Board());

    const bool takesLane = Has(state, CardCommand::PlayToPosition | CardCommand::PlayToLane);
    // Without a lane command the mask is empty, so the play has just targets to offer.
    SelectionContext play =
        ChoiceOfLane(ContextType::Play, card, takesLane ? ConvertLaneTargetsToMask(state) : BoardLaneMask());
    // A creature goes into its lane first; the host then asks for its target.
    if (!Has(state, CardCommand::PlayToPosition)) {
        play.ValidTargets.assign(state.equip_targets().begin(), state.equip_targets().end());
        play.ValidTargets.insert(play.ValidTargets.end(), state.play_targets().begin(), state.play_targets().end());
    }
    // The first mark is on a left lane, or else on a target, or else on a right lane.
    if (!play.ValidTargets.empty() && play.Payload.Lane != Bit::MyLeft && play.Payload.Lane != Bit::OtherLeft)
        play.Payload = {card, CardNetUid(play.ValidTargets.front())};

    // A forced card with no aim still begins a choice; its Confirm arrives in Action_Play_Lane
    // with no lane and ends in PlayWithoutAim.
    if (isForced || takesLane || !play.ValidTargets.empty())
        BeginChoice(std::move(play));
    else
        PlayWithoutAim(state);
}

void Executor::PlayWithoutAim(const CcgRpc::CardCommandState& state) {
    const CardNetUid card(state.card_net_uid());
    if (!Has(state, CardCommand::PlayPositionless))
        return Log::Warning(
            Format("ExecuteCommand_PlayCard failed to find a valid command for card netuid: {0}", card.Id));
    // A full left lane leads to a discard first; otherwise the card is sent at once.
    if (IsLaneFull(Bit::MyLeft, state))
        ExecuteCommand_FullLaneDiscard(card, Bit::MyLeft);
    else
        _input.Decide(&Session::PlayInstantCardNoTarget, card);
}

void Executor::Action_Play_Lane(const ActionPayload& play) {
    // Aims are tested before fullness, so a card aimed at a lane doesn't ask for a discard.
    const CcgRpc::CardCommandState& state = _input.StateOf(play.Card);
    if (play.Lane == Bit::None)
        PlayWithoutAim(state);
    else if (!state.lane_targets().empty())
        _input.Decide(&Session::PlayCardOnLane, play.Card, ConvertBitToLaneTarget(play.Lane));
    else if (IsLaneFull(play.Lane, state))
        ExecuteCommand_FullLaneDiscard(play.Card, play.Lane);
    else
        _input.Decide(&Session::PlayCard, play.Card, static_cast<int32_t>(ConvertBitToIndex(play.Lane)), 0);
}

void Executor::ExecuteCommand_FullLaneDiscard(CardNetUid card, Bit lane) {
    SelectionContext& choice = _selected.Context;
    // PlayWithoutAim can come here without a choice under way, which then needs a way to cancel. A
    // running choice keeps its own, such as declining a forced card.
    if (choice.Type == ContextType::None)
        choice.CancelCommand = Command::CancelContext();
    choice.Type = ContextType::Play_DiscardPhase;
    choice.Payload = {.Card = card, .Lane = lane};
    _input.Board().Highlights.DisableCardHighlights();
    _input.StartDiscard(_input.FindCard(card), CursorOn(lane).Lane);
}

void Executor::HighlightValidCardsAndLanes() const {
    const SelectionContext& choice = _selected.Context;
    BoardState& board = _input.Board();
    board.Highlights.HighlightCardAndLaneTargets(choice.Payload.Card, choice.Payload.Target);
    // New glows of cards dim all lanes, so they come first.
    board.Highlights.UpdateHighlightedCards();
    // Goes through the board's zones, whether marked or not, so that the lights of the previous
    // choice go out.
    for (const Ref<IClientGameZone>& zone : board.ClientGameZones) {
        const Bit lane = ConvertClientGameZoneToBoardLaneMaskBit(*zone);
        zone->SetViableLaneActive(IsLaneSet(choice.ValidLanes, lane));
        // Without the test for None, zones that are no lanes would glow whenever no lane is
        // marked.
        zone->SetLaneSelectionGlowActive(lane != Bit::None && lane == choice.Payload.Lane);
    }

    TargetingInputController& arc = *board.TargetController;
    const Ref<Card3D> card = _input.FindCard(choice.Payload.Card);
    const Ref<Card3D> target = _input.FindCard(choice.Payload.Target);
    const Ref<IClientGameZone> lane = FindCreatureLane(board, choice.Payload.Lane);
    if (card)
        card->UseHalfHandPreview = BoardInput::ZoneOf(card) == GameZoneName::Hand;
    // A marked card gets the arc first; a lane gets one just when the card is aimed at lanes, not
    // when it is merely played into one.
    if (card && target) {
        arc.SetTargetingContext(TargetingContext::Spell);
        arc.DragMove_Cards(board, *card, *target);
    } else if (card && lane && !_input.StateOf(choice.Payload.Card).lane_targets().empty()) {
        arc.SetTargetingContext(TargetingContext::Position);
        arc.DragMove(board, *card, lane->Transform().Position());
    } else {
        // Takes away an arc that an earlier mark may have left.
        arc.DragEnd();
    }
}

}  // namespace GamepadBoardInput
