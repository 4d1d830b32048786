#pragma once

#include <cstdint>

#include "base/Enum.h"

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

// Why a gesture was refused.
ENUM(InputErrorType, int32_t, IET_None = 0, IET_CannotAttackCover = 1 << 0, IET_Frozen = 1 << 1,
     IET_CannotAttackAvatar = 1 << 2, IET_CannotAttackOtherLane = 1 << 3, IET_MustAttackTaunts = 1 << 4,
     IET_MustAttackTauntOtherLane = 1 << 5, IET_ZeroAttack = 1 << 6, IET_FirstTurnNoAttack = 1 << 7,
     IET_OutOfAttacks = 1 << 8, IET_CannotAttackThis = 1 << 9, IET_CannotAttackSpecial = 1 << 10,
     IET_NotEnoughMana = 1 << 11, IET_NoAbilityUses = 1 << 12, IET_NotValidTarget = 1 << 13,
     IET_GenericCannotPlayCard = 1 << 14, IET_NoMorePlaysAllowed = 1 << 15, IET_CannotAttackImmune = 1 << 16,
     IET_AmuletOfOrrithFog = 1 << 17, IET_OpponentDecides = 1 << 18, IET_ServerDisplayMessage = 1 << 19);

struct InputCommand {
    InputCommand(InputCommandType type = InputCommandType::None, InputErrorType error = InputErrorType::IET_None)
        : Type(type), ErrorCode(error) {}

    bool IsNone() const { return Type == InputCommandType::None; }

    InputCommandType Type;
    // For the error line.
    InputErrorType ErrorCode;
};
