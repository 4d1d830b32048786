#pragma once

#include "rules/ai/Battle.h"

struct Effect;

// Plays the text of a card through on the model of the board.
namespace Foresight {

// Changes the position as the rules would change the match, even if that is not at all. False when all that the text
// does is more than the model can show; then content has to say what it is worth.
bool Run(const AiView& view, const std::vector<Ptr<Effect>>& effects, ServerCard& source, ServerCard* target,
         const LaneIdentifier& lane, Battle::Position& position);

}  // namespace Foresight
