/*
 * Turns one button press into one Command and changes nothing itself; the Executor carries the
 * command out. Generate tests the situations in a fixed order: a choice under way, an open card
 * list, the ring and the end of the turn, and last the free cursor. InChoice picks a generator by
 * the type of the context, and that generator reads the marks which earlier commands left there.
 * Moves are found by a CursorSearch that is built for the press, with a filter for the cards that
 * count in that situation.
 */
#include "match/input/gamepad/Commander.h"

#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/choices/CustomCommandController.h"
#include "match/input/gamepad/CursorSearch.h"

namespace GamepadBoardInput {

using enum CommandType;

static CommandType ListPicker_GenerateCommand(ButtonPress button) {
    switch (button) {
        case ButtonPress::Idle:
            return ListPicker_EnsureFocusIsValid;
        case ButtonPress::Cancel:
            return ListPicker_Hide;
        case ButtonPress::MyCemetery:
            return ListPickerToggle_MyCemetery;
        case ButtonPress::OtherCemetery:
            return ListPickerToggle_OtherCemetery;
        // Diagonals count as plain up or down here; left and right fall to None.
        case ButtonPress::Up:
        case ButtonPress::UpLeft:
        case ButtonPress::UpRight:
            return ListPicker_MoveFocusUp;
        case ButtonPress::Down:
        case ButtonPress::DownLeft:
        case ButtonPress::DownRight:
            return ListPicker_MoveFocusDown;
        default:
            return None;
    }
}

static CommandType ConfirmActionIn(InputZone band) {
    switch (band) {
        case InputZone::MyBoard:
            return Board_ChooseTarget;
        case InputZone::MyAvatarSupport:
            return Support_Ability;
        case InputZone::MyHand:
            return Hand_PlayCard;
        // Confirm does nothing on the opponent's cards, though the cursor may stand on them.
        default:
            return None;
    }
}

Command Commander::Generate(ButtonPress button) const {
    const bool canAct = _input.CanLocalPlayerTakeAction();
    // A choice takes the press before all else. While the player can't act the press is dropped,
    // so it can't move the cursor behind the choice.
    if (_selection.Context.Type != ContextType::None)
        return canAct ? InChoice(button) : Command();
    // Tested without canAct, so the list can also be browsed while the player can't act. Advance
    // gives None here and can't end the turn under an open list.
    if (_input.Hud().GetCardListPickerActive())
        return {ListPicker_GenerateCommand(button)};
    if (canAct && button == ButtonPress::UseRing)
        return {_input.IsValidCardCommand(CardCommand::UseRing) ? Action_UseRing : None};
    if (canAct && button == ButtonPress::Advance)
        return {_input.IsValidCardCommand(CardCommand::EndTurn) ? Action_EndTurn : None};

    // As long as the cursor stands nowhere, each press looks for its place.
    if (_selection.Cursor.Zone == InputZone::None)
        button = ButtonPress::Idle;
    switch (button) {
        case ButtonPress::MyCemetery:
            return {ListPickerToggle_MyCemetery};
        case ButtonPress::OtherCemetery:
            return {ListPickerToggle_OtherCemetery};
        case ButtonPress::Confirm:
            return {canAct ? ConfirmActionIn(_selection.Cursor.Zone) : None, {_selection.Cursor.Card}};
        default:
            return Zone_GenerateCommand(button);
    }
}

Command Commander::Zone_GenerateCommand(ButtonPress button) const {
    // Cards on the avatar board are left out, so that band offers the cards of the support zone
    // alone.
    const CursorSearch search(
        _input.Board(), [](const Card3D& card) { return card.ClientCard->GameZoneName != GameZoneName::AvatarBoard; });
    const Cursor& cursor = _selection.Cursor;
    const Cursor next = button == ButtonPress::Idle ? search.FindIdleSelection(cursor, _memory)
                                                    : search.ButtonPressToNextCursorPosition(cursor, button);
    // From the opponent's board, up can lead to a card in the opponent's hand; that move is
    // dropped and the cursor stays.
    if (!next.Card.IsValid() || next.Zone == InputZone::OtherHand)
        return {};
    // An unchanged place must not become a move, because Cursor_Move writes the cursor memory and
    // renews the glows.
    return next.Card == cursor.Card && next.Zone == cursor.Zone ? Command::RefreshCursor() : Command::MoveCursor(next);
}

// ---- Choices ----

Command Commander::InChoice(ButtonPress button) const {
    // Comes before the test for Cancel, because a custom choice interprets that press itself.
    if (_selection.Context.Type == ContextType::Forced_Custom)
        return {_input.Choices().GenerateGamepadCommand(button)};
    if (button == ButtonPress::Cancel)
        return _selection.Context.CancelCommand;

    // Confirm gets two actions, one for a marked card and one for a marked lane; None stands where
    // the choice has no such marks.
    switch (_selection.Context.Type) {
        case ContextType::Forced_Mulligan:
            return Mulligan_GenerateCommand(button);
        case ContextType::Play_DiscardPhase:
            return Discard_GenerateCommand(button);
        case ContextType::Forced_Lane:
            return Targeting_GenerateCommand(None, Action_Play_Lane, button);
        case ContextType::Forced_Target:
        case ContextType::Ability_Target:
            return Targeting_GenerateCommand(Action_Ability_Target, None, button);
        case ContextType::Forced_BetrayChoice:
            return Targeting_GenerateCommand(Action_Betray_Choice, None, button);
        case ContextType::Attack_Target:
            return Targeting_GenerateCommand(Action_Attack_Target, None, button);
        case ContextType::Ability_Lane:
            return Targeting_GenerateCommand(None, Action_Ability_Lane, button);
        default:
            return Targeting_GenerateCommand(Action_Play_Target, Action_Play_Lane, button);
    }
}

Command Commander::Mulligan_GenerateCommand(ButtonPress button) const {
    const CursorSearch search(_input.Board(), [](const Card3D& card) {
        return card.ClientCard->GameZoneName == GameZoneName::Hand && BoardInput::BelongsToLocalPlayer(card);
    });
    const Cursor& cursor = _selection.Context.Cursor;
    switch (button) {
        case ButtonPress::Advance:
            return {Mulligan_Advance};
        case ButtonPress::Confirm:
            return {Mulligan_Toggle, {cursor.Card}};
        case ButtonPress::Idle:
            // No memory is needed: the filter leaves cards in a single band.
            if (const Cursor next = search.FindIdleSelection(cursor, {}); next.Card != cursor.Card)
                return Command::Mulligan_MoveCursor(next);
            return {Cursor_Refresh_Mulligan};
        default:
            const Cursor next = search.ButtonPressToNextCursorPosition(cursor, button);
            return next.Card.IsValid() ? Command::Mulligan_MoveCursor(next) : Command::None();
    }
}

Command Commander::Discard_GenerateCommand(ButtonPress button) const {
    const DiscardController& discard = *_input.Hud().DiscardController;
    const std::vector<Ref<Card3D>>& candidates = discard.PossibleDiscardCards();
    if (candidates.empty())
        return {};
    // Without a mark any press but Cancel marks the first candidate, even Confirm, so no discard
    // is confirmed before a card is marked.
    if (!discard.SelectedCard())
        return Command::DiscardSelect(candidates.front()->NetUid());
    if (button == ButtonPress::Confirm)
        return Command::PlayWithDiscard_Lane(_selection.Context.Payload);

    const CursorSearch search(_input.Board(), [&](const Card3D& card) {
        return std::ranges::count(candidates, &card, &Ref<Card3D>::Get) > 0;
    });
    // The card alone is enough, since the search looks up its zone.
    const Cursor next = search.ButtonPressToNextCursorPosition({.Card = _selection.Context.Payload.Target}, button);
    return next.Card.IsValid() ? Command::DiscardSelect(next.Card) : Command::None();
}

Command Commander::Targeting_GenerateCommand(CommandType cardAction, CommandType laneAction, ButtonPress button) const {
    const SelectionContext& context = _selection.Context;
    const ActionPayload& chosen = context.Payload;
    // A marked card wins over a lane. In a plain play, Confirm on a target gives
    // Action_Play_Target and on a lane Action_Play_Lane.
    if (button == ButtonPress::Confirm)
        return {chosen.Target.IsValid() ? cardAction : laneAction, chosen};
    // Choosing the same again keeps its highlights fresh.
    if (button == ButtonPress::Idle)
        return {chosen.Target.IsValid() ? Target_Select : Lane_Select, chosen};

    const CursorSearch search(
        _input.Board(),
        [&](const Card3D& card) { return std::ranges::count(context.ValidTargets, card.NetUid().Id) > 0; },
        context.ValidLanes);
    const Cursor next = search.ButtonPressToNextCursorPosition(
        chosen.Target.IsValid() ? Cursor{.Card = chosen.Target} : CursorOn(chosen.Lane), button);
    if (next.Card.IsValid())
        return Command::TargetSelect(next.Card, next.Zone);
    // A lane comes back as a zone without a card; zone None means that nothing lies that way.
    return next.Zone != InputZone::None ? Command::LaneSelect(LaneOf(next.Zone, next.Lane), next.Zone)
                                        : Command::None();
}

}  // namespace GamepadBoardInput
