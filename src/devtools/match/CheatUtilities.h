#pragma once

#include "config/cards/AttributeType.h"
#include "config/match/MatchIds.h"

class ClientCard;

// Asks the host to change the running match. Dropped without the tester's grant or a connection; what has changed comes
// back as history.
namespace CheatUtilities {

// --- The match ---

void SendPause();
void SendUnpause();
void SendSendFullStateMessage();
void SendForceWinMessage(PlayerUniqueId player);
void SendForceLoseMessage(PlayerUniqueId player);
void SendSwitchSidesMessage();
void SendToggleShowAll();
void SendChangeLaneTypeMessage(int32_t laneIndex, int32_t laneType, int32_t extraLaneType);
void SendCrashMessage();

// --- The computer player ---

void SendToggleAIMessage();
void SendToggleAIAttackingMessage();
void SendAIDecidesMessage();

// --- Cards and players ---

void SendAttributeChangedMessage(const ClientCard& card, AttributeType name, int32_t value);
void SendPlayerAttributeChangedMessage(AttributeType name, int32_t value, PlayerUniqueId player);
void SendKillCardMessage(CardNetUid card);
void SendDrawACardMessage(PlayerUniqueId owner);
void SendAddCardToHandMessage(int32_t cardId, PlayerUniqueId owner, bool isPremium);
void SendAddCardToDeckMessage(int32_t cardId, PlayerUniqueId owner, bool isPremium);
void SendAddCardToBoardMessage(int32_t cardId, PlayerUniqueId owner, bool isPremium, int32_t laneIndex);
void SendDiscardHandMessage(PlayerUniqueId owner);
void SendDiscardDeckMessage(PlayerUniqueId owner);
void SendEmptyDiscardMessage(PlayerUniqueId owner);
// 0 lets chance choose again.
void SendRandomCardMessage(int32_t cardId);

// --- The client ---

// Reads the configuration anew beside the live one, swaps them, and asks for the whole state of the match.
void ReloadGameConfig();

}  // namespace CheatUtilities
