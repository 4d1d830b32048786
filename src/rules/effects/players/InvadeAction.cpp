#include "rules/effects/players/InvadeAction.h"

#include "rules/NotBuilt.h"

namespace PlayerActions {

DESCRIBE(Invade) {
    FIELD(GateReference);
    FIELD(TimesToInvade);
    FIELD(IsSummonInvade);
}

void Invade::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.Invade.Execute");
}

}  // namespace PlayerActions
