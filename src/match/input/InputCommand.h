/*
 * Names what a frame of input can ask of the board and pairs it with the reason for a refusal. HUD
 * buttons use the same values as gestures, so both can take the same path through the pointer.
 */
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "match/hud/prompts/InputErrorType.h"

// What the board does in one frame of the mouse or a finger.
ENUM(InputCommandType, int32_t, None, ClearState, Log_ShowPreview, HandFocus_Card, HandFocus_KeepFocus,
     Mulligan_FocusCard, Mulligan_ShowPreview, Mulligan_Toggle, BoardFocus_Card, BoardFocus_ShowPreview,
     AvatarFocus_Card, AvatarFocus_ShowPreview, Drag_Start, Drag_Move, Drag_ShowPreview, Targeting_Force,
     Targeting_Start, Targeting_Move, Betray_Start, Betray_Choice, Betray_Move, Discard_Start, Discard_Toggle,
     Action_PlayCard, Action_PlayCardWithTarget, Action_PlayCardWithDiscard, Action_PlayCardToHand,
     Action_PlayInstantCardWithTarget, Action_PlayInstantCardNoTarget, Action_PlayEquipCardWithTarget,
     Action_PlayEquipCard, Action_ActivateAbilityWithTarget, Action_ActivateAbilityNoTarget,
     Action_ActivateAbilityLaneTarget, Action_AttackCard, Action_EndTurn, Action_UseRing, Action_DeclineToPlay,
     Action_DeclineToBetray, Action_DisplayPlayerGraveyard, Action_DisplayOpponentGraveyard, Action_PlayerDeck,
     Action_OpponentDeck, Action_HideGenericCardList, Visual_BoardRuneInput, User_EmotePress, User_BoardPress,
     Custom_Complete);

struct InputCommand {
    // Not explicit, so a bare type can be returned or passed where a command is expected. The
    // defaults make an empty command without an error.
    InputCommand(InputCommandType type = InputCommandType::None, InputErrorType error = InputErrorType::IET_None)
        : Type(type), ErrorCode(error) {}

    // Looks at the type alone: a refused gesture may be None and still carry an error code.
    bool IsNone() const { return Type == InputCommandType::None; }

    InputCommandType Type;
    // Tells the error line why the gesture was refused.
    InputErrorType ErrorCode;
};
