#pragma once

#include <optional>

#include "rules/ai/AiView.h"

struct AiAttack {
    ServerCard* Attacker = nullptr;
    ServerCard* Target = nullptr;
    // This turn, with the attacks that follow.
    bool Wins = false;
};

// Finds out whom to attack with whom.
namespace AttackPlanner {

// The next attack; none when no attack is worth it.
std::optional<AiAttack> FindNext(const AiView& view);

}  // namespace AttackPlanner
