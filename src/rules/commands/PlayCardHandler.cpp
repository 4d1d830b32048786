#include "rules/commands/PlayCardHandler.h"

#include "rules/NotBuilt.h"

namespace PlayCardHandler {

bool PlayCardIsValid(Simulation& simulation, PlayerState& player, ServerCard& playCard, ServerCard* targetCard,
                     ServerCard* equipCard, ServerCard* discardCard, const CcgRpc::Decision& decision) {
    return NotBuilt<bool>("PlayCardHandler.PlayCardIsValid");
}

bool AttackIsValid(Simulation& simulation, PlayerState& player, const CcgRpc::Decision& decision) {
    return NotBuilt<bool>("PlayCardHandler.AttackIsValid");
}

bool ValidateAttackingCard(Simulation& simulation, CardNetUid attackingCardNetUid, const char* callerDebugName) {
    return NotBuilt<bool>("PlayCardHandler.ValidateAttackingCard");
}

bool ActivateCardIsValid(Simulation& simulation, PlayerState* player, const CcgRpc::Decision& decision) {
    return NotBuilt<bool>("PlayCardHandler.ActivateCardIsValid");
}

}  // namespace PlayCardHandler
