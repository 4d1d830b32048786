#pragma once

#include "config/cards/AttributeType.h"
#include "config/match/MatchIds.h"
#include "match/protocol/CheatService.pb.h"

class ClientCard;

// Asks the host to change the running match. Dropped without the tester's grant or a connection; what has changed comes
// back as history.
namespace CheatUtilities {

// For cheats that need nothing but their type, or that and a player.
void Send(CcgCheat::CheatType type, PlayerUniqueId player = {});

void SendAttributeChangedMessage(const ClientCard& card, AttributeType name, int32_t value);
void SendPlayerAttributeChangedMessage(AttributeType name, int32_t value, PlayerUniqueId player);
// `type` tells where to: hand, deck or board.
void SendAddCardMessage(CcgCheat::CheatType type, int32_t cardId, PlayerUniqueId owner, bool isPremium,
                        int32_t laneIndex = 0);
void SendKillCardMessage(CardNetUid card);
void SendChangeLaneTypeMessage(int32_t laneIndex, int32_t laneType, int32_t extraLaneType);
// 0 lets chance choose again.
void SendRandomCardMessage(int32_t cardId);

// Reads the configuration anew beside the live one, swaps them, and asks for the whole state of the match.
void ReloadGameConfig();

}  // namespace CheatUtilities
