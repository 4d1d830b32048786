#pragma once

#include "config/match/MatchIds.h"
#include "match/protocol/Messages.h"

class PlayerState;
class ServerCard;
struct TriggerGameState;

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
bool PlayCardIsValid(const TriggerGameState& match, PlayerState& player, ServerCard& playCard,
                     const PlayPartners& partners, const CcgRpc::Decision& decision);
bool AttackIsValid(const TriggerGameState& match, PlayerState& player, const CcgRpc::Decision& decision);
bool ValidateAttackingCard(const TriggerGameState& match, const PlayerState& player, CardNetUid attackingCardNetUid,
                           const char* callerDebugName);
bool ActivateCardIsValid(const TriggerGameState& match, PlayerState* player, const CcgRpc::Decision& decision);

}  // namespace PlayCardHandler
