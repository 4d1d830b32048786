#include "rules/ai/AttackPlanner.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

// Plays the attacks of a turn through on a small model of the board.
namespace AttackPlanner {

namespace {

constexpr size_t MostFighters = 24;
constexpr size_t MostPlansKept = 8;
constexpr float Victory = 1000;
// In points of worth. Computers that played each other found these the best.
constexpr float HealthOfAvatar = 8;
constexpr float Wound = 0.8f;
constexpr float DeadlyThreat = 15;

bool Has(const ServerCard& card, AttributeType name) {
    return card.QueryAttribute(name).Value > 0;
}

// What attacks don't change about a creature or an avatar.
struct Fighter {
    ServerCard* Card = nullptr;
    bool IsMine = false;
    bool IsAvatar = false;
    int32_t Power = 0;
    int32_t FullHealth = 0;
    float Worth = 0;
    float WorthOfWard = 0;
    // Whom it may attack as long as nobody falls. Empty for those who may not.
    std::vector<size_t> Targets;
    bool IsLethal = false;
    bool ResistsLethal = false;
    bool Guards = false;
};

struct Stance {
    int32_t Health = 0;
    bool HasWard = false;
    bool HasAttacked = false;

    friend bool operator==(const Stance&, const Stance&) = default;
};

struct Plan {
    std::array<Stance, MostFighters> Stances;
    float Worth = 0;
    // Of the plan's first attack.
    size_t Attacker = 0;
    size_t Target = 0;
};

class Battle {
public:
    explicit Battle(const AiView& view);

    std::optional<AiAttack> FindNext();

private:
    void Add(ServerCard* card);
    void AddTargets();
    std::vector<size_t> FindTargets(const Plan& plan, size_t attacker) const;
    void Attack(Plan& plan, size_t attacker, size_t target) const;
    void Hurt(Plan& plan, size_t by, size_t target) const;
    float Judge(const Plan& plan) const;
    float JudgeHealth(const Plan& plan, size_t avatar) const;
    float JudgeThreat(const Plan& plan) const;
    float JudgeRunes(const Plan& plan) const;
    std::optional<AiAttack> FindOpenVictory() const;
    std::vector<Plan> Prolong(const std::vector<Plan>& plans, bool areNew) const;

    const AiView& _view;
    std::vector<Fighter> _fighters;
    size_t _myAvatar = MostFighters;
    size_t _theirAvatar = MostFighters;
    Plan _start;
};

Battle::Battle(const AiView& view) : _view(view) {
    const ServerCardCatalog& cards = *view.GameState.CardCatalog;
    for (const PlayerState* player : {&view.Me, view.Opponent}) {
        if (!player)
            continue;
        if (ServerCard* avatar = cards.FindAvatar(player->NetId)) {
            (player == &view.Me ? _myAvatar : _theirAvatar) = _fighters.size();
            Add(avatar);
        }
        for (ServerCard* creature : cards.GatherCardsInZone(player->NetId, GameZoneName::CreatureBoard))
            Add(creature);
    }
    AddTargets();
    _start.Worth = Judge(_start);
}

void Battle::Add(ServerCard* card) {
    if (_fighters.size() == MostFighters)
        return;
    auto evaluate = [&](bool ignoreWard) {
        return ServerAiUtils::EvalCardValue(*card, nullptr, *_view.GameState.CardCatalog, 0, ignoreWard, true);
    };
    const bool hasWard = Has(*card, AttributeType::Ward);
    _start.Stances[_fighters.size()] = {card->CurrentHealth, hasWard, false};
    const float worth = evaluate(true);
    _fighters.push_back({.Card = card,
                         .IsMine = _view.IsMine(*card),
                         .IsAvatar = card->HasSubtype(CardSubtype::Avatar),
                         .Power = card->QueryAttribute(AttributeType::Attack).Value,
                         .FullHealth = card->CurrentHealth,
                         .Worth = worth,
                         .WorthOfWard = hasWard ? evaluate(false) - worth : 0,
                         .IsLethal = Has(*card, AttributeType::Deathtouch),
                         .ResistsLethal = Has(*card, AttributeType::ImmuneToLethal),
                         .Guards = card->MustBeAttackedFirst()});
}

void Battle::AddTargets() {
    for (const CcgRpc::CardCommandState& command : _view.Commands.valid_commands()) {
        if (!CardCommandStateUtilities::LogicalAnd(&command, CardCommand::Attack))
            continue;
        auto find = [&](int32_t uid) { return std::ranges::find(_fighters, _view.Find(uid), &Fighter::Card); };
        const auto attacker = find(command.card_net_uid());
        for (int32_t uid : command.attack_targets()) {
            const auto target = find(uid);
            if (attacker != _fighters.end() && target != _fighters.end() && !target->IsMine)
                attacker->Targets.push_back(static_cast<size_t>(target - _fighters.begin()));
        }
    }
}

// Once the guards have fallen, the others in the lane can be reached.
std::vector<size_t> Battle::FindTargets(const Plan& plan, size_t attacker) const {
    std::vector<size_t> targets;
    const Fighter& fighter = _fighters[attacker];
    if (plan.Stances[attacker].HasAttacked || plan.Stances[attacker].Health <= 0 || fighter.Targets.empty())
        return targets;
    auto isAlive = [&](size_t target) { return plan.Stances[target].Health > 0; };
    std::ranges::copy_if(fighter.Targets, std::back_inserter(targets), isAlive);
    if (!targets.empty())
        return targets;
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Fighter& other = _fighters[i];
        const bool isNear = other.IsAvatar || other.Card->CurrentLaneIndex == fighter.Card->CurrentLaneIndex;
        if (!other.IsMine && isAlive(i) && isNear && other.Card->CanBeExplicitlyTargetedByOpponentAttack(fighter.Card))
            targets.push_back(i);
    }
    return targets;
}

void Battle::Hurt(Plan& plan, size_t by, size_t target) const {
    const Fighter& fighter = _fighters[by];
    Stance& stance = plan.Stances[target];
    if (fighter.Power <= 0)
        return;
    if (stance.HasWard) {
        stance.HasWard = false;
        return;
    }
    const int32_t before = stance.Health;
    const bool isKilled = fighter.IsLethal && !_fighters[target].IsAvatar && !_fighters[target].ResistsLethal;
    stance.Health = isKilled ? 0 : std::max(0, before - fighter.Power);
    if (!fighter.IsMine)
        return;
    if (fighter.Power > before && !_fighters[target].IsAvatar && _theirAvatar < MostFighters &&
        Has(*fighter.Card, AttributeType::Breakthrough))
        plan.Stances[_theirAvatar].Health -= fighter.Power - before;
    if (_myAvatar < MostFighters && Has(*fighter.Card, AttributeType::Drain))
        plan.Stances[_myAvatar].Health += fighter.Power;
}

void Battle::Attack(Plan& plan, size_t attacker, size_t target) const {
    plan.Stances[attacker].HasAttacked = true;
    Hurt(plan, attacker, target);
    const bool isTooLate =
        plan.Stances[target].Health <= 0 && Has(*_fighters[attacker].Card, AttributeType::FirstStrike);
    if (!isTooLate && !_fighters[target].IsAvatar && !Has(*_fighters[target].Card, AttributeType::CannotCounterattack))
        Hurt(plan, target, attacker);
}

float Battle::JudgeHealth(const Plan& plan, size_t avatar) const {
    if (avatar == MostFighters)
        return 0;
    const int32_t health = plan.Stances[avatar].Health;
    return health <= 0 ? -Victory : HealthOfAvatar * std::sqrt(static_cast<float>(health));
}

float Battle::Judge(const Plan& plan) const {
    float worth = JudgeHealth(plan, _myAvatar) - JudgeHealth(plan, _theirAvatar);
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Fighter& fighter = _fighters[i];
        const Stance& stance = plan.Stances[i];
        if (fighter.IsAvatar || stance.Health <= 0)
            continue;
        const float wounds = Wound * static_cast<float>(fighter.FullHealth - stance.Health);
        const float value = fighter.Worth - wounds + (stance.HasWard ? fighter.WorthOfWard : 0);
        worth += fighter.IsMine ? value : -value;
    }
    if (_view.Attention.SeesDanger && _myAvatar < MostFighters)
        worth -= JudgeThreat(plan);
    if (_view.Attention.MindsRunes && _theirAvatar < MostFighters)
        worth -= JudgeRunes(plan);
    return worth;
}

// The opponent's next blow could be the last.
float Battle::JudgeThreat(const Plan& plan) const {
    std::array<int32_t, 2> power{};
    std::array<bool, 2> isGuarded{};
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Fighter& fighter = _fighters[i];
        if (fighter.IsAvatar || plan.Stances[i].Health <= 0)
            continue;
        const auto lane = static_cast<size_t>(std::clamp(fighter.Card->CurrentLaneIndex, 0, 1));
        if (fighter.IsMine)
            isGuarded[lane] |= fighter.Guards;
        else
            power[lane] += fighter.Power;
    }
    const int32_t blow = (isGuarded[0] ? 0 : power[0]) + (isGuarded[1] ? 0 : power[1]);
    return blow >= plan.Stances[_myAvatar].Health ? DeadlyThreat : 0;
}

// Each broken rune gives the opponent a card.
float Battle::JudgeRunes(const Plan& plan) const {
    const int32_t runes = _view.Opponent->QueryAttribute(AttributeType::NumRunes).Value;
    const int32_t step = std::max(1, _view.Opponent->QueryAttribute(AttributeType::RuneHealth).Value);
    return static_cast<float>(runes - std::min(runes, (plan.Stances[_theirAvatar].Health - 1) / step));
}

// Nobody needs to fall for it.
std::optional<AiAttack> Battle::FindOpenVictory() const {
    if (_theirAvatar == MostFighters)
        return {};
    int32_t power = 0;
    ServerCard* first = nullptr;
    for (const Fighter& fighter : _fighters) {
        if (std::ranges::find(fighter.Targets, _theirAvatar) == fighter.Targets.end())
            continue;
        power += fighter.Power;
        if (!first || fighter.Power > first->QueryAttribute(AttributeType::Attack).Value)
            first = fighter.Card;
    }
    const Fighter& avatar = _fighters[_theirAvatar];
    return power >= avatar.FullHealth && first ? std::optional(AiAttack{first, avatar.Card, true}) : std::nullopt;
}

// The best plans with one attack more. New ones have none yet.
std::vector<Plan> Battle::Prolong(const std::vector<Plan>& plans, bool areNew) const {
    std::vector<Plan> longer;
    auto add = [&](Plan plan, size_t attacker, size_t target) {
        Attack(plan, attacker, target);
        if (std::ranges::find(longer, plan.Stances, &Plan::Stances) != longer.end())
            return;
        plan.Worth = Judge(plan);
        if (areNew) {
            plan.Attacker = attacker;
            plan.Target = target;
        }
        longer.push_back(plan);
    };
    for (const Plan& plan : plans) {
        for (size_t attacker = 0; attacker < _fighters.size(); attacker++) {
            for (size_t target : FindTargets(plan, attacker))
                add(plan, attacker, target);
        }
    }
    const size_t count = std::min(longer.size(), MostPlansKept);
    std::ranges::partial_sort(longer, longer.begin() + static_cast<ptrdiff_t>(count), std::greater(), &Plan::Worth);
    longer.resize(count);
    return longer;
}

std::optional<AiAttack> Battle::FindNext() {
    if (std::optional<AiAttack> victory = FindOpenVictory())
        return victory;
    Plan best = _start;
    std::vector<Plan> plans = Prolong({_start}, true);
    while (!plans.empty()) {
        if (plans.front().Worth > best.Worth)
            best = plans.front();
        if (!_view.Attention.PlansAttacks)
            break;
        plans = Prolong(plans, false);
    }
    if (best.Worth <= _start.Worth)
        return {};
    return AiAttack{_fighters[best.Attacker].Card, _fighters[best.Target].Card, best.Worth > Victory / 2};
}

}  // namespace

std::optional<AiAttack> FindNext(const AiView& view) {
    return Battle(view).FindNext();
}

}  // namespace AttackPlanner
