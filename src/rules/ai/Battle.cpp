#include "rules/ai/Battle.h"

#include <algorithm>
#include <cmath>

#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace {

// In points of worth. They follow from who won many thousand matches: the first health that a player loses costs next
// to nothing, the last ones are dear.
constexpr float EachLife = 2;
constexpr float FullLife = 30;
constexpr float DeadlyThreat = 35;
constexpr float DistantThreat = 5.6f;
constexpr float OwnThreat = 5.6f;
constexpr float OwnDistantThreat = 1.5f;
// A broken rune is a card for its owner, but can't give another one.
constexpr float BrokenRune = 1.5f;
constexpr float Wound = 0.4f;
constexpr float RootOfWounds = 1.6f;
// What a ward adds to the health of a guard.
constexpr int32_t WardOfGuard = 4;

bool Has(const ServerCard& card, AttributeType name) {
    return card.QueryAttribute(name).Value > 0;
}

int32_t FindBlow(const Battle::Front& attackers, const Battle::Front& defenders) {
    int32_t blow = 0;
    for (size_t lane : {0, 1})
        blow += std::max(0, attackers.Power[lane] - defenders.Guard[lane]);
    return blow;
}

}  // namespace

Battle::Battle(const AiView& view) : _view(view) {
    const ServerCardCatalog& cards = *view.GameState.CardCatalog;
    _fighters.reserve(MostFighters);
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
    if (view.Opponent) {
        _runes = view.Opponent->QueryAttribute(AttributeType::NumRunes).Value;
        _healthOfRune = std::max(1, view.Opponent->QueryAttribute(AttributeType::RuneHealth).Value);
    }
    _start.Worth = Judge(_start);
    _startAnswered = JudgeAnswer(_start);
}

void Battle::Add(ServerCard* card) {
    // One place is kept for a creature that may come.
    if (_fighters.size() + 1 >= MostFighters)
        return;
    auto evaluate = [&](int32_t health, bool ignoreWard) {
        return ServerAiUtils::EvalCardValue(*card, nullptr, *_view.GameState.CardCatalog, health, ignoreWard, true);
    };
    const bool isHere = card->CurrentGameZoneType == GameZoneType::Board;
    const int32_t health = isHere ? card->CurrentHealth : card->QueryAttribute(AttributeType::MaxHealth).Value;
    const bool isMine = _view.IsMine(*card);
    const bool hasWard = Has(*card, AttributeType::Ward);
    const float worth = evaluate(health, true);
    const size_t place = _fighters.size();
    _fighters.push_back({.Card = card,
                         .IsMine = isMine,
                         .IsAvatar = card->HasSubtype(CardSubtype::Avatar),
                         .Lane = static_cast<size_t>(std::clamp(card->CurrentLaneIndex, 0, 1)),
                         .Power = card->QueryAttribute(AttributeType::Attack).Value,
                         .FullHealth = health,
                         .Worth = worth,
                         .WorthOfWard = hasWard ? evaluate(health, false) - worth : 0,
                         .IsLethal = Has(*card, AttributeType::Deathtouch),
                         .ResistsLethal = Has(*card, AttributeType::ImmuneToLethal),
                         .Guards = card->MustBeAttackedFirst(),
                         .IsHidden = !card->CanBeExplicitlyTargetedByOpponentAttack(nullptr),
                         // Shackles hold until the end of the next turn.
                         .ReachesPlayers = (isMine || !Has(*card, AttributeType::Freeze)) &&
                                           !Has(*card, AttributeType::CannotAttack) &&
                                           !Has(*card, AttributeType::CanOnlyAttackCreatures),
                         .StrikesFirst = Has(*card, AttributeType::FirstStrike),
                         .HitsBack = card->CanCardCounterAttack(),
                         .BreaksThrough = Has(*card, AttributeType::Breakthrough),
                         .Drains = Has(*card, AttributeType::Drain)});
    _start.Stances[place] = {static_cast<int16_t>(health), hasWard, false};
    Count(_start, place, 1);
}

void Battle::AddTargets() {
    for (const CcgRpc::CardCommandState& command : _view.Commands.valid_commands()) {
        if (!CardCommandStateUtilities::LogicalAnd(&command, CardCommand::Attack))
            continue;
        const size_t attacker = Find(_view.Find(command.card_net_uid()));
        for (int32_t uid : command.attack_targets()) {
            const size_t target = Find(_view.Find(uid));
            if (attacker != MostFighters && target != MostFighters && !_fighters[target].IsMine)
                _fighters[attacker].Targets.push_back(target);
        }
    }
}

size_t Battle::Find(const ServerCard* card) const {
    const auto found = std::ranges::find(_fighters, card, &Fighter::Card);
    return found == _fighters.end() ? MostFighters : static_cast<size_t>(found - _fighters.begin());
}

// Once the guards have fallen, the others in the lane can be reached.
std::vector<size_t> Battle::FindTargets(const Position& position, size_t attacker) const {
    std::vector<size_t> targets;
    const Fighter& fighter = _fighters[attacker];
    if (fighter.Targets.empty() || position.Stances[attacker].HasAttacked || position.Stances[attacker].Health <= 0)
        return targets;
    auto isAlive = [&](size_t target) { return position.Stances[target].Health > 0; };
    std::ranges::copy_if(fighter.Targets, std::back_inserter(targets), isAlive);
    if (!targets.empty())
        return targets;
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Fighter& other = _fighters[i];
        if (!other.IsMine && isAlive(i) && (other.IsAvatar || other.Lane == fighter.Lane) &&
            other.Card->CanBeExplicitlyTargetedByOpponentAttack(fighter.Card))
            targets.push_back(i);
    }
    return targets;
}

// ---- Attacks ----

// Adds a creature to what the position is judged by, or takes it out.
void Battle::Count(Position& position, size_t place, int32_t sign) const {
    const Fighter& fighter = _fighters[place];
    const Stance& stance = position.Stances[place];
    if (fighter.IsAvatar || stance.Health <= 0)
        return;
    float worth = fighter.Worth + (stance.HasWard ? fighter.WorthOfWard : 0);
    if (stance.Health < fighter.FullHealth) {
        const auto power = static_cast<float>(fighter.Power);
        const auto full = static_cast<float>(fighter.FullHealth);
        const auto left = static_cast<float>(stance.Health);
        worth -= Wound * (full - left) + RootOfWounds * (std::sqrt(power * full) - std::sqrt(power * left));
    }
    position.Creatures += static_cast<float>(fighter.IsMine ? sign : -sign) * worth;
    Front& front = fighter.IsMine ? position.Mine : position.Theirs;
    if (fighter.ReachesPlayers)
        front.Power[fighter.Lane] += sign * fighter.Power;
    if (fighter.Guards)
        front.Guard[fighter.Lane] += sign * (stance.Health + (stance.HasWard ? WardOfGuard : 0));
}

void Battle::Hurt(Position& position, size_t by, size_t target) const {
    const Fighter& fighter = _fighters[by];
    const Fighter& victim = _fighters[target];
    Stance& stance = position.Stances[target];
    if (fighter.Power <= 0)
        return;
    if (stance.HasWard) {
        stance.HasWard = false;
        return;
    }
    const int32_t before = stance.Health;
    const bool isKilled = fighter.IsLethal && !victim.IsAvatar && !victim.ResistsLethal;
    stance.Health = static_cast<int16_t>(isKilled ? 0 : std::max(0, before - fighter.Power));
    const size_t enemy = fighter.IsMine ? _theirAvatar : _myAvatar;
    const size_t friendly = fighter.IsMine ? _myAvatar : _theirAvatar;
    if (fighter.BreaksThrough && fighter.Power > before && !victim.IsAvatar && enemy != MostFighters)
        position.Stances[enemy].Health -= static_cast<int16_t>(fighter.Power - before);
    if (fighter.Drains && friendly != MostFighters)
        position.Stances[friendly].Health += static_cast<int16_t>(fighter.Power);
}

void Battle::Attack(Position& position, size_t attacker, size_t target) const {
    Count(position, attacker, -1);
    Count(position, target, -1);
    position.Stances[attacker].HasAttacked = true;
    Hurt(position, attacker, target);
    const bool isTooLate = position.Stances[target].Health <= 0 && _fighters[attacker].StrikesFirst;
    if (!isTooLate && !_fighters[target].IsAvatar && _fighters[target].HitsBack)
        Hurt(position, target, attacker);
    Count(position, attacker, 1);
    Count(position, target, 1);
    position.Worth = Judge(position);
}

// The best that one of the opponent's creatures can do, if it does any good.
void Battle::Answer(Position& position, size_t attacker) const {
    const Fighter& fighter = _fighters[attacker];
    if (fighter.IsMine || fighter.IsAvatar || fighter.Power <= 0 || !fighter.ReachesPlayers ||
        position.Stances[attacker].Health <= 0)
        return;
    const bool isGuarded = position.Mine.Guard[fighter.Lane] > 0;
    Position best = position;
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Fighter& target = _fighters[i];
        if (!target.IsMine || position.Stances[i].Health <= 0 || (isGuarded && !target.Guards) ||
            (!target.IsAvatar && (target.Lane != fighter.Lane || target.IsHidden)))
            continue;
        Position next = position;
        Attack(next, attacker, i);
        if (next.Worth < best.Worth)
            best = next;
    }
    position = best;
}

float Battle::JudgeAnswer(const Position& position) const {
    if (!_view.Attention.ForeseesAnswer || _myAvatar == MostFighters || _theirAvatar == MostFighters ||
        position.Stances[_myAvatar].Health <= 0 || position.Stances[_theirAvatar].Health <= 0)
        return position.Worth;
    Position answered = position;
    answered.IsMyTurnNext = true;
    answered.Worth = Judge(answered);
    for (size_t i = 0; i < _fighters.size(); i++)
        Answer(answered, i);
    return answered.Worth;
}

// ---- Worth ----

float Battle::JudgeHealth(const Position& position, bool isMine) const {
    const size_t avatar = isMine ? _myAvatar : _theirAvatar;
    if (avatar == MostFighters)
        return 0;
    const int32_t health = position.Stances[avatar].Health;
    if (health <= 0)
        return -Victory;
    const float life = std::min<float>(static_cast<float>(health), FullLife);
    float worth = EachLife * (2 * std::sqrt(FullLife * life) - life);
    if (!_view.Attention.SeesDanger)
        return worth;
    const int32_t blow = isMine ? FindBlow(position.Theirs, position.Mine) : FindBlow(position.Mine, position.Theirs);
    const bool isNext = isMine != position.IsMyTurnNext;
    if (blow >= health)
        worth -= isNext ? DeadlyThreat : OwnThreat;
    if (2 * blow >= health)
        worth -= isNext ? DistantThreat : OwnDistantThreat;
    return worth;
}

float Battle::Judge(const Position& position) const {
    float worth = position.Creatures + JudgeHealth(position, true) - JudgeHealth(position, false);
    if (_view.Attention.MindsRunes && _theirAvatar != MostFighters) {
        const int32_t left = std::min(_runes, (position.Stances[_theirAvatar].Health - 1) / _healthOfRune);
        worth += BrokenRune * static_cast<float>(_runes - left);
    }
    return worth;
}

int32_t Battle::FindPower(Reach reach) const {
    int32_t power = 0;
    for (const Fighter& fighter : _fighters) {
        const bool counts = reach == Reach::Anybody
                                ? !fighter.Targets.empty()
                                : std::ranges::find(fighter.Targets, _theirAvatar) != fighter.Targets.end();
        if (counts)
            power += fighter.Power;
    }
    return power;
}

float Battle::JudgePlace(const ServerCard& creature, int32_t lane) {
    const Position before = _start;
    const size_t count = _fighters.size();
    Add(const_cast<ServerCard*>(&creature));
    if (_fighters.size() == count)
        return 0;
    Count(_start, count, -1);
    Fighter& newcomer = _fighters.back();
    newcomer.Lane = static_cast<size_t>(std::clamp(lane, 0, 1));
    const ServerCardCatalog& catalog = *_view.GameState.CardCatalog;
    newcomer.IsHidden |=
        !newcomer.Guards && (catalog.QueryCreatureBoardLaneType(_view.Me.NetId, lane) == CardLaneType::Stealth ||
                             catalog.QueryCreatureBoardExtraLaneType(_view.Me.NetId, lane) == CardLaneType::Stealth);
    Count(_start, count, 1);
    _start.Worth = Judge(_start);
    const float with = JudgeAnswer(_start);
    _fighters.pop_back();
    _start = before;
    return with - _startAnswered;
}

float Battle::FindRescue(const Front& mine, const Front& theirs, int32_t healing) const {
    if (_myAvatar == MostFighters || !_view.Attention.SeesDanger)
        return 0;
    const int32_t health = _start.Stances[_myAvatar].Health;
    const int32_t excess = FindBlow(_start.Theirs, _start.Mine) - health + 1;
    if (excess <= 0)
        return 0;
    const int32_t left = FindBlow(theirs, mine) - (health + healing) + 1;
    return std::clamp(static_cast<float>(excess - left) / static_cast<float>(excess), 0.0f, 1.0f);
}
