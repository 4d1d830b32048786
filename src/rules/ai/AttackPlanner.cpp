#include "rules/ai/AttackPlanner.h"

#include <algorithm>
#include <cmath>

#include "rules/ai/Battle.h"
#include "rules/state/ServerCard.h"

namespace AttackPlanner {

namespace {

constexpr size_t MostPlansKept = 8;
// The best of them are played on through the opponent's answer.
constexpr size_t MostPlansAnswered = 4;

struct Plan {
    Battle::Position Position;
    float Worth = 0;
    // Of the plan's first attack.
    size_t Attacker = 0;
    size_t Target = 0;
};

// The order of attacks often doesn't matter.
bool IsKnown(const std::vector<Plan>& plans, const Battle::Position& position) {
    return std::ranges::any_of(plans, [&](const Plan& plan) {
        return std::abs(plan.Position.Worth - position.Worth) < 0.01f && plan.Position.Stances == position.Stances;
    });
}

// The best plans with one attack more. New ones have none yet.
std::vector<Plan> Prolong(const Battle& battle, const std::vector<Plan>& plans, bool areNew) {
    std::vector<Plan> longer;
    for (const Plan& plan : plans) {
        for (size_t attacker = 0; attacker < battle.FighterCount(); attacker++) {
            for (size_t target : battle.FindTargets(plan.Position, attacker)) {
                Plan more = plan;
                battle.Attack(more.Position, attacker, target);
                if (IsKnown(longer, more.Position))
                    continue;
                if (areNew) {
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

Plan FindBest(const AiView& view) {
    const Battle& battle = *view.Battle;
    const Plan start{.Position = battle.Start(), .Worth = battle.StartAnswered()};
    Plan best = start;
    std::vector<Plan> plans = Prolong(battle, {start}, true);
    while (!plans.empty()) {
        for (size_t i = 0; i < std::min(plans.size(), MostPlansAnswered); i++) {
            plans[i].Worth = battle.JudgeAnswer(plans[i].Position);
            if (plans[i].Worth > best.Worth)
                best = plans[i];
        }
        if (!view.Attention.PlansAttacks)
            break;
        plans = Prolong(battle, plans, false);
    }
    return best;
}

}  // namespace

std::optional<AiAttack> FindVictory(const AiView& view) {
    const Battle& battle = *view.Battle;
    const size_t avatar = battle.OpponentsAvatar();
    if (avatar == Battle::MostFighters)
        return {};
    const int32_t health = battle.Start().Stances[avatar].Health;
    if (battle.FindPower(Battle::Reach::Anybody) < health)
        return {};
    if (battle.FindPower(Battle::Reach::Opponent) < health) {
        // Guards have to fall first.
        const Plan best = FindBest(view);
        const bool wins = best.Position.Stances[avatar].Health <= 0;
        return wins ? std::optional(AiAttack{battle.CardOf(best.Attacker), battle.CardOf(best.Target)}) : std::nullopt;
    }
    ServerCard* first = nullptr;
    for (size_t i = 0; i < battle.FighterCount(); i++) {
        const std::vector<size_t> targets = battle.FindTargets(battle.Start(), i);
        const bool reaches = std::ranges::find(targets, avatar) != targets.end();
        if (reaches && (!first || battle.PowerOf(i) > first->QueryAttribute(AttributeType::Attack).Value))
            first = battle.CardOf(i);
    }
    return AiAttack{first, battle.CardOf(avatar)};
}

std::optional<AiAttack> FindNext(const AiView& view) {
    const Battle& battle = *view.Battle;
    const Plan best = FindBest(view);
    if (best.Worth <= battle.StartAnswered())
        return {};
    return AiAttack{battle.CardOf(best.Attacker), battle.CardOf(best.Target)};
}

}  // namespace AttackPlanner
