#pragma once

#include "rules/host/PlayerStep.h"

// What cards do once they are in play: attacks, abilities and the ring.
namespace AttacksAndAbilities {

DecisionStatus ProcessAttack(const PlayerStep& step, const CcgRpc::Decision& decision);
DecisionStatus ProcessActivate(const PlayerStep& step, const CcgRpc::Decision& decision);
DecisionStatus ProcessRing(const PlayerStep& step);

}  // namespace AttacksAndAbilities
