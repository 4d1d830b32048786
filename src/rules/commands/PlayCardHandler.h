#pragma once

#include "config/match/MatchIds.h"
#include "match/protocol/Messages.h"

class PlayerState;
class ServerCard;
class Simulation;

// Checks what a player decided before the match does it. Each refusal is logged with its reason.
namespace PlayCardHandler {

// The other cards of a play. Each may be none.
struct PlayPartners {
    ServerCard* Target = nullptr;
    // The creature that an item goes to.
    ServerCard* Bearer = nullptr;
    // The creature that is given up to make room for the card.
    ServerCard* Sacrifice = nullptr;
};
bool PlayCardIsValid(Simulation& simulation, PlayerState& player, ServerCard& playCard, const PlayPartners& partners,
                     const CcgRpc::Decision& decision);
bool AttackIsValid(Simulation& simulation, PlayerState& player, const CcgRpc::Decision& decision);
bool ValidateAttackingCard(Simulation& simulation, CardNetUid attackingCardNetUid, const char* callerDebugName);
bool ActivateCardIsValid(Simulation& simulation, PlayerState* player, const CcgRpc::Decision& decision);

}  // namespace PlayCardHandler
