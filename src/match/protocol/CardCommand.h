#pragma once

#include <google/protobuf/repeated_field.h>
#include <google/protobuf/repeated_ptr_field.h>

#include "base/Enum.h"
#include "match/protocol/Messages.h"

// What a card may do, as flags of `valid_card_command_mask`.
ENUM(CardCommand, int32_t, PlayToPosition = 1 << 0, PlayPositionless = 1 << 1, PlayToEquip = 1 << 2,
     PlayToLane = 1 << 3, PlayToHand = 1 << 4, DeclineToPlay = 1 << 5, StrongHint = 1 << 6, Attack = 1 << 16,
     ActiveAbility = 1 << 17, ChooseTarget = 1 << 18, EffectGroupChoice = 1 << 24, EndTurn = 1 << 25, UseRing = 1 << 26,
     BetrayChoice = 1 << 27, BetrayPlay = 1 << 28, SecretChoice = 1 << 30,
     AiMainPhasePlay = PlayToPosition | PlayPositionless | PlayToEquip | PlayToLane | ActiveAbility);

constexpr CardCommand operator|(CardCommand a, CardCommand b) {
    return static_cast<CardCommand>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

namespace CardCommandStateUtilities {

// The first command of the card, or of another card that is shown as this one's. None for no card (0).
const CcgRpc::CardCommandState* FindCardCommandState(
    const google::protobuf::RepeatedPtrField<CcgRpc::CardCommandState>& commands, int32_t cardNetUid);

// The lanes that an answer may name. A whole lane is listed beside its halves, and only tells that both are hit.
google::protobuf::RepeatedField<int32_t> FindLanesToAimAt(const CcgRpc::CardCommandState& command);

// The flags of the mask that the command has; 0 for none.
int32_t LogicalAnd(const CcgRpc::CardCommandState* command, CardCommand mask);

}  // namespace CardCommandStateUtilities
