#pragma once

#include <optional>

#include "rules/ai/AiView.h"

struct AiAttack {
    ServerCard* Attacker = nullptr;
    ServerCard* Target = nullptr;
};

// Finds out whom to attack with whom.
namespace AttackPlanner {

// When attacks on the opponent are all that it takes to win now.
std::optional<AiAttack> FindVictory(const AiView& view);
// The next attack; none when no attack is worth it.
std::optional<AiAttack> FindNext(const AiView& view);

}  // namespace AttackPlanner
