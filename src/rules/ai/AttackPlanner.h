#pragma once

#include "rules/ai/Battle.h"

// Finds out whom to attack with whom.
namespace AttackPlanner {

struct Plan {
    // After the last attack.
    Battle::Position Position;
    // Counts the opponent's answer.
    float Worth = 0;
    // The first attack; `MostFighters` when none is worth it.
    size_t Attacker = Battle::MostFighters;
    size_t Target = Battle::MostFighters;

    bool HasAttack() const { return Attacker != Battle::MostFighters; }
};

Plan FindBest(const AiView& view, const Battle::Position& start);

}  // namespace AttackPlanner
