#pragma once

#include "rules/ai/AiView.h"

// What helps against dying next turn.
namespace Rescue {

// What an effect is worth because the opponent's next blow no longer kills. Without a target, it is meant for a lane or
// for all creatures.
float Weigh(const AiView& view, const FullAiWeight& weight, ServerCard& source, ServerCard* target,
            const LaneIdentifier& lane = LaneIdentifier::GetInvalid());

}  // namespace Rescue
