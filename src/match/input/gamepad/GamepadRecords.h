#pragma once

#include <unordered_map>
#include <vector>

#include "base/Enum.h"
#include "config/match/MatchIds.h"
#include "rules/commands/BoardLaneMask.h"

namespace GamepadBoardInput {

// `Idle` ends every frame's presses and keeps cursor and highlights fresh.
ENUM(ButtonPress, int32_t, None, Idle, Confirm, Cancel, Advance, UseRing, MyCemetery, OtherCemetery, Left, Right, Up,
     Down, UpLeft, UpRight, DownLeft, DownRight);

// The bands of the board, from the top of the screen down.
ENUM(InputZone, int32_t, None, OtherHand, OtherAvatarSupport, OtherBoard, MyBoard, MyAvatarSupport, MyHand, Count);

// A card, or without one a lane. All zeros = nowhere.
struct Cursor {
    InputZone Zone = InputZone::None;
    ClientGameZonePosition Lane = ClientGameZonePosition::Left;
    CardNetUid Card = {};
    int32_t PositionIndex = 0;

    friend bool operator==(const Cursor&, const Cursor&) = default;
};

// Where the cursor stood in each band before it last moved from there.
using CursorMemory = std::unordered_map<InputZone, Cursor>;

struct ActionPayload {
    CardNetUid Card = {};
    // The card that is aimed at, or the one to discard.
    CardNetUid Target = {};
    BoardLaneMask::Bit Lane = BoardLaneMask::Bit::None;
};

ENUM(CommandType, int32_t, None, Cursor_Refresh, Cursor_Move, Cursor_Refresh_Mulligan, Cursor_Move_Mulligan,
     ListPickerToggle_MyCemetery, ListPickerToggle_OtherCemetery, ListPicker_Hide, ListPicker_MoveFocusUp,
     ListPicker_MoveFocusDown, ListPicker_EnsureFocusIsValid, Context_Cancel, Hand_PlayCard, Board_ChooseTarget,
     Support_Ability, Lane_Select, Target_Select, Discard_Select, Mulligan_Toggle, Mulligan_Advance, Action_EndTurn,
     Action_UseRing, Action_Decline, Action_Play_Lane, Action_PlayWithDiscard_Lane, Action_Play_Hand,
     Action_Play_Target, Action_Ability_Lane, Action_Ability_Target, Action_Attack_Target, Action_Betray_Choice,
     Action_Custom_Complete);

// What one press means.
struct Command {
    CommandType Type = CommandType::None;
    ActionPayload Payload = {};
    // Where a move leads.
    GamepadBoardInput::Cursor Cursor = {};
    // In which band the chosen target or lane lies.
    InputZone PayloadZone = InputZone::None;

    static Command None() { return {}; }
    static Command RefreshCursor() { return {CommandType::Cursor_Refresh}; }
    static Command MoveCursor(const GamepadBoardInput::Cursor& to) { return {CommandType::Cursor_Move, {}, to}; }
    static Command Mulligan_MoveCursor(const GamepadBoardInput::Cursor& to) {
        return {CommandType::Cursor_Move_Mulligan, {}, to};
    }
    static Command LaneSelect(BoardLaneMask::Bit lane, InputZone zone) {
        return {CommandType::Lane_Select, {.Lane = lane}, {}, zone};
    }
    static Command TargetSelect(CardNetUid target, InputZone zone) {
        return {CommandType::Target_Select, {.Target = target}, {}, zone};
    }
    static Command DiscardSelect(CardNetUid target) { return {CommandType::Discard_Select, {.Target = target}}; }
    static Command CancelContext() { return {CommandType::Context_Cancel}; }
    static Command DeclineToPlay() { return {CommandType::Action_Decline}; }
    static Command PlayToHand(CardNetUid card) { return {CommandType::Action_Play_Hand, {card}}; }
    static Command PlayWithDiscard_Lane(const ActionPayload& payload) {
        return {CommandType::Action_PlayWithDiscard_Lane, payload};
    }
};

ENUM(ContextType, int32_t, None, Forced_Mulligan, Forced_Custom, Forced_Lane, Forced_Target, Forced_BetrayChoice,
     Attack_Target, Ability_Lane, Ability_Target, Play, Play_DiscardPhase);

// A choice that takes several presses.
struct SelectionContext {
    ContextType Type = ContextType::None;
    // Asked by the host's list, not begun by the player.
    bool Forced = false;
    // The cursor of the mulligan.
    GamepadBoardInput::Cursor Cursor = {};
    ActionPayload Payload = {};
    BoardLaneMask ValidLanes = {};
    std::vector<int32_t> ValidTargets = {};
    Command CancelCommand = {};
};

struct SelectionState {
    GamepadBoardInput::Cursor Cursor;
    SelectionContext Context;
};

}  // namespace GamepadBoardInput
