#pragma once

#include "rules/ai/Battle.h"

// Finds out whom to attack with whom.
namespace AttackPlanner {

struct Plan {
    // The match as it stands after the last attack.
    Battle::Position Position;
    // What that position is worth, the opponent's answer included.
    float Worth = 0;
    // The first attack; `Nobody` when none is worth it.
    size_t Attacker = Battle::Nobody;
    size_t Target = Battle::Nobody;

    bool HasAttack() const { return Attacker != Battle::Nobody; }
};

Plan FindBest(const AiView& view, const Battle::Position& start);

}  // namespace AttackPlanner
