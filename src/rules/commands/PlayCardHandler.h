#pragma once

#include "config/match/MatchIds.h"
#include "match/protocol/Messages.h"

class PlayerState;
class ServerCard;
class Simulation;

// Checks what a player decided before the match does it. Each refusal is logged with its reason.
namespace PlayCardHandler {

// The last three cards may be none: the target, the creature that an item goes to, and one given up for its place.
bool PlayCardIsValid(Simulation& simulation, PlayerState& player, ServerCard& playCard, ServerCard* targetCard,
                     ServerCard* equipCard, ServerCard* discardCard, const CcgRpc::Decision& decision);
bool AttackIsValid(Simulation& simulation, PlayerState& player, const CcgRpc::Decision& decision);
bool ValidateAttackingCard(Simulation& simulation, CardNetUid attackingCardNetUid, const char* callerDebugName);
bool ActivateCardIsValid(Simulation& simulation, PlayerState* player, const CcgRpc::Decision& decision);

}  // namespace PlayCardHandler
