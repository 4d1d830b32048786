#pragma once

#include "base/FunctionRef.h"
#include "rules/host/PlayerStep.h"

// Cards that players put into play: from the hand, as a prophecy, or for a second time at the price of a creature.
namespace Plays {

// `offerBetray` asks for that price, once the card has gone.
DecisionStatus ProcessPlayCard(const PlayerStep& step, const CcgRpc::Decision& decision,
                               FunctionRef<void(const ServerCard& action)> offerBetray);

// ---- Answers to an offer ----

// What was on offer goes to the hand or is discarded.
DecisionStatus DeclineOffer(const PlayerStep& step);
DecisionStatus ProcessToHand(const PlayerStep& step, const CcgRpc::Decision& decision);
DecisionStatus ProcessBetray(const PlayerStep& step, const CcgRpc::Decision& decision);

}  // namespace Plays
