#include "rules/ai/AttackPlanner.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace AttackPlanner {

namespace {

constexpr size_t MostPlansKept = 8;
// The best of them are played on through the opponent's answer.
constexpr size_t MostPlansAnswered = 4;

// The order of attacks often doesn't matter.
bool IsKnown(const std::vector<Plan>& plans, const Battle::Position& position) {
    return std::ranges::any_of(plans, [&](const Plan& plan) {
        return std::abs(plan.Position.Worth - position.Worth) < 0.01f && plan.Position.Stances == position.Stances;
    });
}

// The best plans with one attack more.
std::vector<Plan> Prolong(const Battle& battle, const std::vector<Plan>& plans) {
    std::vector<Plan> longer;
    for (const Plan& plan : plans) {
        for (size_t attacker = 0; attacker < battle.FighterCount(); attacker++) {
            for (size_t target : battle.FindTargets(plan.Position, attacker)) {
                Plan more = plan;
                battle.Attack(more.Position, attacker, target);
                if (IsKnown(longer, more.Position))
                    continue;
                if (!more.HasAttack()) {
                    more.Attacker = attacker;
                    more.Target = target;
                }
                longer.push_back(more);
            }
        }
    }
    const size_t count = std::min(longer.size(), MostPlansKept);
    std::ranges::partial_sort(longer, longer.begin() + static_cast<ptrdiff_t>(count), std::greater(),
                              [](const Plan& plan) { return plan.Position.Worth; });
    longer.resize(count);
    return longer;
}

// When everybody who reaches the opponent is enough.
std::optional<Plan> FindVictory(const Battle& battle, const Battle::Position& start) {
    const size_t avatar = battle.OpponentsAvatar();
    if (avatar == Battle::Nobody)
        return {};
    std::vector<size_t> attackers;
    for (size_t i = 0; i < battle.FighterCount(); i++) {
        const std::vector<size_t> targets = battle.FindTargets(start, i);
        if (std::ranges::find(targets, avatar) != targets.end())
            attackers.push_back(i);
    }
    if (attackers.empty())
        return {};
    // Whoever grows with each broken rune comes last.
    std::ranges::sort(attackers, {},
                      [&](size_t i) { return std::pair(battle.AnswersRunes(i), -start.Stances[i].Power); });
    Plan plan{.Position = start, .Attacker = attackers.front(), .Target = avatar};
    for (size_t attacker : attackers)
        battle.Attack(plan.Position, attacker, avatar);
    plan.Worth = plan.Position.Worth;
    return plan.Position.Stances[avatar].Health <= 0 ? std::optional(plan) : std::nullopt;
}

}  // namespace

Plan FindBest(const AiView& view, const Battle::Position& start) {
    const Battle& battle = *view.Battle;
    if (std::optional<Plan> victory = FindVictory(battle, start))
        return *victory;
    Plan best{.Position = start, .Worth = battle.JudgeAnswer(start)};
    std::vector<Plan> plans = Prolong(battle, {best});
    while (!plans.empty()) {
        for (size_t i = 0; i < std::min(plans.size(), MostPlansAnswered); i++) {
            plans[i].Worth = battle.JudgeAnswer(plans[i].Position);
            if (plans[i].Worth > best.Worth)
                best = plans[i];
        }
        if (!view.Attention.PlansAttacks)
            break;
        plans = Prolong(battle, plans);
    }
    return best;
}

}  // namespace AttackPlanner
