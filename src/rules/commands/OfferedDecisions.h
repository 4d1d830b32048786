#pragma once

#include "match/protocol/Messages.h"

// Compares what a client answers with the list that it was sent. What the list lacks never reaches the match.
namespace OfferedDecisions {

bool Contain(const CcgRpc::CardCommandList& list, const CcgRpc::Decision& decision);
// For the command of an effect that asks for a card or a lane.
bool ContainTarget(const CcgRpc::CardCommandState& command, const CcgRpc::Decision& decision);

}  // namespace OfferedDecisions
