/*
 * Searches for the attack to make next by playing attacks through on copies of the battle's
 * position. FindBest first rates doing nothing, then looks for a way to win at once, and otherwise
 * lengthens the most promising plans by one attack per round. Two worths are in play: the
 * position's ranks plans within a round, while the plan's own, taken after the opponent's answer,
 * decides which is best. A plan remembers only its first attack. The battle in the view must be
 * set before the call.
 */
#include "rules/ai/AttackPlanner.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

namespace AttackPlanner {

namespace {

// Bounds the search: a round starts from at most this many plans, however many attackers and
// targets there are.
constexpr size_t MostPlansKept = 8;
// The best of them are played on through the opponent's answer.
constexpr size_t MostPlansAnswered = 4;

void Attack(const Battle& battle, Plan& plan, size_t attacker, size_t target) {
    battle.Attack(plan.Position, attacker, target);
    // Later attacks change the position but leave the recorded attacker and target alone, since
    // those are what the plan proposes to do first.
    if (!plan.HasAttack()) {
        plan.Attacker = attacker;
        plan.Target = target;
    }
}

// The order of attacks often doesn't matter.
bool IsKnown(const std::vector<Plan>& plans, const Battle::Position& position) {
    return std::ranges::any_of(plans, [&](const Plan& plan) {
        // Worth is compared first because it is cheap, and with a tolerance because sums of floats
        // can differ slightly with the order of adding. The stances must still match exactly.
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
                Attack(battle, more, attacker, target);
                if (!IsKnown(longer, more.Position))
                    longer.push_back(more);
            }
        }
    }
    // With fewer plans than the limit, sorting up to the limit would run past the end.
    const size_t count = std::min(longer.size(), MostPlansKept);
    std::ranges::partial_sort(longer, longer.begin() + static_cast<ptrdiff_t>(count), std::greater(),
                              [](const Plan& plan) { return plan.Position.Worth; });
    longer.resize(count);
    return longer;
}

bool MayAttack(const Battle& battle, const Battle::Position& position, size_t attacker, size_t target) {
    const std::vector<size_t> targets = battle.FindTargets(position, attacker);
    return std::ranges::find(targets, target) != targets.end();
}

// The most that the attacks that are left could do to the opponent.
int32_t FindPowerLeft(const Battle& battle, const Battle::Position& position) {
    int32_t power = 0;
    for (size_t i = 0; i < battle.FighterCount(); i++) {
        const Battle::Stance& stance = position.Stances[i];
        if (stance.Health <= 0 || !(stance.Traits & Battle::MayAttack))
            continue;
        // It may grow with each rune that the attacks break.
        if (battle.AnswersRunes(i))
            return std::numeric_limits<int16_t>::max();
        // Nothing is taken off for guards, so this is an upper bound, good for ruling victory out
        // but not for proving it.
        power += stance.Power;
    }
    return power;
}

// The power that would be left once the opponent's avatar has fallen. Below 0 victory is out of reach.
int32_t FindPowerToSpare(const Battle& battle, const Battle::Position& position) {
    // Attackers of 3 and 4 against an avatar with 5 health leave 2 to spare. An avatar must exist,
    // as its index is used unchecked.
    return FindPowerLeft(battle, position) - position.Stances[battle.OpponentsAvatar()].Health;
}

// Takes the attackers that the last blow can best do without. None when too few would be left for it.
std::optional<Plan> BringDownGuards(const Battle& battle, const Plan& plan, size_t lane) {
    const size_t guard = battle.FindGuard(plan.Position, lane);
    if (guard == Battle::Nobody)
        return plan;
    // Tries each possible attacker on the guard and calls itself until FindGuard names nobody in
    // the lane, so it also copes with a guard that takes several blows or has another behind it.
    std::optional<Plan> best;
    // Starting at -1 means that a plan with exactly 0 to spare is still accepted, while one that
    // falls short never is.
    int32_t mostToSpare = -1;
    for (size_t i = 0; i < battle.FighterCount(); i++) {
        if (!MayAttack(battle, plan.Position, i, guard))
            continue;
        Plan next = plan;
        Attack(battle, next, i, guard);
        // With 2 already on record, an attack that leaves 2 or less is dropped before the costly
        // recursion.
        if (FindPowerToSpare(battle, next.Position) <= mostToSpare)
            continue;
        const std::optional<Plan> opened = BringDownGuards(battle, next, lane);
        const int32_t toSpare = opened ? FindPowerToSpare(battle, opened->Position) : -1;
        if (toSpare > mostToSpare) {
            mostToSpare = toSpare;
            best = opened;
        }
    }
    return best;
}

// Everybody attacks who reaches the opponent.
Plan StrikeOpponent(const Battle& battle, Plan plan) {
    const size_t avatar = battle.OpponentsAvatar();
    // The list is gathered before the first blow, while the position is still unchanged.
    std::vector<size_t> attackers;
    for (size_t i = 0; i < battle.FighterCount(); i++) {
        if (MayAttack(battle, plan.Position, i, avatar))
            attackers.push_back(i);
    }
    // Whoever grows with each broken rune comes last.
    std::ranges::sort(attackers, {},
                      [&](size_t i) { return std::pair(battle.AnswersRunes(i), -plan.Position.Stances[i].Power); });
    for (size_t attacker : attackers)
        Attack(battle, plan, attacker, avatar);
    // The opponent's answer isn't judged here; the caller only keeps the plan if it wins outright.
    plan.Worth = plan.Position.Worth;
    return plan;
}

std::optional<Plan> FindVictory(const AiView& view, const Battle::Position& start) {
    const Battle& battle = *view.Battle;
    const size_t avatar = battle.OpponentsAvatar();
    // The test for an avatar must stand first, because the power to spare reads its stance.
    if (avatar == Battle::Nobody || FindPowerToSpare(battle, start) < 0)
        return {};
    auto isVictory = [&](const Plan& plan) { return plan.HasAttack() && plan.Position.Stances[avatar].Health <= 0; };
    // The plain strike is tried first, since it spends no attacker on guards and is open to every
    // level.
    Plan plan = StrikeOpponent(battle, {.Position = start});
    if (isVictory(plan))
        return plan;
    if (!view.Attention.PlansAttacks)
        return {};
    plan = {.Position = start};
    // A lane that can't be opened leaves the plan as it was, so the other lane still gets its
    // chance.
    for (size_t lane : {0, 1})
        plan = BringDownGuards(battle, plan, lane).value_or(plan);
    plan = StrikeOpponent(battle, plan);
    return isVictory(plan) ? std::optional(plan) : std::nullopt;
}

}  // namespace

Plan FindBest(const AiView& view, const Battle::Position& start) {
    const Battle& battle = *view.Battle;
    // Not attacking is the plan to beat. It is judged after the opponent's answer like the others,
    // and on a tie it stays.
    Plan best{.Position = start, .Worth = battle.JudgeAnswer(start)};
    if (battle.IsOver(start))
        return best;
    if (std::optional<Plan> victory = FindVictory(view, start))
        return *victory;
    std::vector<Plan> plans = Prolong(battle, {best});
    while (!plans.empty()) {
        // Prolong returns the best first, so these are the front ones. The rest aren't judged this
        // round but are still prolonged, and may lead to something better.
        for (size_t i = 0; i < std::min(plans.size(), MostPlansAnswered); i++) {
            plans[i].Worth = battle.JudgeAnswer(plans[i].Position);
            if (plans[i].Worth > best.Worth)
                best = plans[i];
        }
        // Without planning ahead the search ends after one round, so only single attacks are
        // compared. Otherwise it goes on until no plan can be lengthened or the best one ends the
        // battle.
        if (!view.Attention.PlansAttacks || battle.IsOver(best.Position))
            break;
        plans = Prolong(battle, plans);
    }
    return best;
}

}  // namespace AttackPlanner
