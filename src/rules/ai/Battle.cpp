/*
 * Plays out combat on a light copy of the board and puts a number on how good the outcome is for
 * the player called Me. The constructor turns cards into fighters; a fighter's index is also that
 * of its stance in a position, so lasting facts stay in the fighter while health, power and traits
 * travel with each copy. Moves change a position in place and keep its running totals right by
 * taking a creature out before the change and counting it in again afterwards. Judge turns totals,
 * hand cards and avatar health into Worth, and JudgeAnswer plays a few turns ahead on a copy.
 * Attack judges by itself, but moves such as Damage or Enchant leave Worth as it was until Judge
 * runs.
 */
#include "rules/ai/Battle.h"

#include <algorithm>
#include <cmath>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/cards/Keywords.h"
#include "config/effects/Enchantment.h"
#include "config/effects/TriggeredEffect.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/ai/Arrival.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/cards/StatActions.h"
#include "rules/effects/cards/TransformActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/effects/players/MatchFlowActions.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace {

// In points of worth. They follow from who won many thousand matches: the first health that a player loses costs next
// to nothing, the last ones are dear.
constexpr float EachLife = 1;
// Up to this health the curve in JudgeHealth applies; what lies above it is counted by SpareLife.
constexpr float FullLife = 30;
// Health beyond that hardly helps, but must still be fought down.
constexpr float SpareLife = 0.05f;
// The power that reaches a player is a danger in proportion to the health that is left, and more so before its owner's
// turn than before the player's own.
constexpr float NextBlow = 30;
// Comes on top of NextBlow as soon as the blow equals the health that is left.
constexpr float DeadlyBlow = 22;
// Is added bit by bit as the blow grows from once to twice the health, so that a player who is
// already in deadly danger still gains by lowering it.
constexpr float Overkill = 20;
constexpr float LaterBlow = 13;
constexpr float LaterDeath = 3;
// What a blow counts for a player who overlooks these dangers: enough to put a guard before the attackers.
constexpr float Unease = 0.05f;
// So many turns are played on, the opponent's first. Opponents seldom do what is expected.
constexpr size_t TurnsForeseen = 3;
// This much of the judgement comes from the turns played ahead, the rest from the position as it
// stands.
constexpr float ForeseenShare = 0.65f;
// Of the share still to be given out, this much passes on to the following turns.
constexpr float LaterShare = 0.6f;
// A death in several turns may still be averted.
constexpr float LaterVictory = 150;
// The power and the health of what the opponent may still play: at the start, and more with each turn.
constexpr float SizeOfNewcomer = 1;
constexpr float GrowthOfNewcomer = 0.4f;
// For breaking a rune of the opponent's: it gives its owner a card, but can't give another one.
constexpr float BrokenRune = 0.3f;
// In points for each card; the opponent's cards count as a loss of the same size.
constexpr float CardInHand = 4.6f;
// What a ward adds to the health of a guard.
constexpr int32_t WardOfGuard = 4;

// Worth is looked up while compiling. As the table below is constexpr, an attribute that Keywords
// doesn't list stops the build instead of reading past the end.
struct TraitOfKeyword {
    AttributeType Attribute;
    Battle::Trait Trait;
    KeywordWorth Worth = std::ranges::find(Keywords, Attribute, &Keyword::Attr)->Worth;
};

constexpr TraitOfKeyword Traits[] = {
    {AttributeType::Ward, Battle::Wards},
    {AttributeType::Taunt, Battle::Guards},
    {AttributeType::Cover, Battle::Hides},
    {AttributeType::Deathtouch, Battle::Kills},
    {AttributeType::Drain, Battle::Drains},
    {AttributeType::Breakthrough, Battle::BreaksThrough},
    {AttributeType::Regenerate, Battle::Regenerates},
};
// Has to name the same traits as the table above: EvalStance leaves early when none of these is
// set, and Silence clears by this mask.
constexpr uint16_t AllKeywords = Battle::Wards | Battle::Guards | Battle::Hides | Battle::Kills | Battle::Drains |
                                 Battle::BreaksThrough | Battle::Regenerates;

// True if at least one of the traits is there, not just when all are. So asking for IsHeld |
// SparesPlayers means "either of them".
bool Is(const Battle::Stance& stance, uint16_t traits) {
    return (stance.Traits & traits) != 0;
}

bool IsRune(EffectTriggerType trigger) {
    return trigger == EffectTriggerType::WhenCardBreaksRune || trigger == EffectTriggerType::WhenBeastFormChange;
}

// A lane may have two types, each with rules of its own.
template <class Visit>
void ForLaneRules(const ServerCardCatalog& catalog, PlayerUniqueId player, int32_t lane, Visit visit) {
    for (CardLaneType type :
         {catalog.QueryCreatureBoardLaneType(player, lane), catalog.QueryCreatureBoardExtraLaneType(player, lane)}) {
        if (const Ptr<LaneTrigger> rules = GameManager::Instance().GetLane(type))
            visit(*rules);
    }
}

// The result serves as an index into Guard, Power and Gifts, hence 0 or 1.
size_t LaneOf(const Battle::Stance& stance) {
    return Is(stance, Battle::IsInRightLane) ? 1 : 0;
}

// Lanes are reckoned one by one, since power left over in one lane can't wear down guards in the
// other. Power of 7 and 2 against guards of 4 and 5 gives 3 + 0 = 3, although both sums are 9.
int32_t FindBlow(const Battle::Front& attackers, const Battle::Front& defenders) {
    int32_t blow = 0;
    for (size_t lane : {0, 1})
        blow += std::max(0, attackers.Power[lane] - defenders.Guard[lane]);
    return blow;
}

// Reads what the card's definition says, not the state of a card in play. The result has no lane
// and no right to attack; Place and the callers see to those.
Battle::Stance StanceOf(const Card& card) {
    auto value = [&](AttributeType name) { return static_cast<int16_t>(card.GetIntegerAttribute(name)); };
    Battle::Stance stance{.Health = value(AttributeType::MaxHealth), .Power = value(AttributeType::Attack)};
    for (const TraitOfKeyword& keyword : Traits) {
        if (value(keyword.Attribute) > 0)
            stance.Traits |= keyword.Trait;
    }
    return stance;
}

// The part of a creature's worth that changes in the course of a fight. Add subtracts it from the
// card's whole value to get Rest, and Count puts the two together again, so both have to use this
// same formula.
float EvalStance(const Battle::Stance& stance, bool canAttack) {
    // Whoever can't attack only strikes back.
    constexpr int32_t ShareOfDefence = 4;
    // Power lent for this turn is left out, and the division drops fractions. A power of 7 with 2
    // of it for this turn counts as 5, or as 1 if the creature can't attack.
    const int32_t power = (stance.Power - stance.PowerThisTurn) / (canAttack ? 1 : ShareOfDefence);
    float worth = ServerAiUtils::EvalBody(power, stance.Health);
    if (!Is(stance, AllKeywords))
        return worth;
    for (const TraitOfKeyword& keyword : Traits) {
        if (Is(stance, keyword.Trait))
            worth += ServerAiUtils::EvalKeyword(keyword.Worth, power, stance.Health);
    }
    return worth;
}

// Goes by what the rule does, a change of lane at the start of a turn, so it doesn't depend on the
// type of the lane.
bool BlowsCreaturesAway(const LaneTriggerItem& rule) {
    return rule.Trigger->TriggerType == EffectTriggerType::WhenPlayerTurnStarts &&
           std::ranges::any_of(rule.Trigger->EffectGroup.Effects, [](const Ptr<Effect>& effect) {
               return std::ranges::any_of(effect->CardActions, [](const CardEffectAction& action) {
                   return dynamic_cast<const CardActions::ChangeLane*>(action.Action.Get()) != nullptr;
               });
           });
}

// Doesn't look at whom the action is aimed at. Judge takes the owner of the creature to be the one
// who loses.
bool LosesMatch(const TriggeredEffect& text) {
    return std::ranges::any_of(text.EffectGroup.Effects, [](const Ptr<Effect>& effect) {
        return std::ranges::any_of(effect->PlayerActions, [](const PlayerEffectAction& action) {
            return dynamic_cast<const PlayerActions::LoseGame*>(action.Action.Get()) != nullptr;
        });
    });
}

}  // namespace

Battle::Battle(const AiView& view) : _view(view) {
    const ServerCardCatalog& cards = *view.GameState.CardCatalog;
    // The lanes come before the fighters, because Add goes by _hasLaneGifts when it decides
    // whether to work out what the lanes give a creature.
    for (int32_t lane : {0, 1}) {
        _coversMine[static_cast<size_t>(lane)] = IsCovered(view.Me.NetId, lane);
        ForLaneRules(cards, view.Me.NetId, lane, [&](const LaneTrigger& rules) {
            _hasLaneGifts |= !rules.AuraEnchantments.empty();
            _isWindy[static_cast<size_t>(lane)] |= std::ranges::any_of(rules.Triggers, BlowsCreaturesAway);
        });
    }
    _fighters.reserve(MostFighters);
    for (const PlayerState* player : {&view.Me, view.Opponent}) {
        if (!player)
            continue;
        if (ServerCard* avatar = cards.FindAvatar(player->NetId)) {
            (player == &view.Me ? _myAvatar : _theirAvatar) = _fighters.size();
            // The size noted just before is the index that Add gives to this card.
            Add(avatar);
        }
        for (ServerCard* creature : cards.GatherCardsInZone(player->NetId, GameZoneName::CreatureBoard))
            Add(creature);
    }
    // The totals are built up once from everyone on the board. From here on a move takes out and
    // puts back just those whom it changes.
    for (size_t i = 0; i < _fighters.size(); i++)
        Count(_now, i, 1);
    // Targets are looked up among the fighters, so both sides have to be complete by now.
    AddTargets();
    AddNewcomers();
    _now.MyRunes = static_cast<int16_t>(view.Me.QueryAttribute(AttributeType::NumRunes).Value);
    _healthOfMyRune = view.Me.QueryAttribute(AttributeType::RuneHealth).Value;
    if (view.Opponent) {
        _now.TheirRunes = static_cast<int16_t>(view.Opponent->QueryAttribute(AttributeType::NumRunes).Value);
        _healthOfTheirRune = view.Opponent->QueryAttribute(AttributeType::RuneHealth).Value;
    }
    Judge(_now);
}

// Makes a fighter of a card and writes its stance into _now under the same index. It doesn't count
// the creature: the constructor does so once the board is complete, and Summon places it in a
// position of its own. Returns Nobody when there is no room for another fighter.
size_t Battle::Add(ServerCard* card) {
    const size_t index = _fighters.size();
    if (index >= MostFighters)
        return Nobody;
    // A card that is still off the board has no damage to reckon with, so it starts with its full
    // health.
    const bool isHere = card->CurrentGameZoneType == GameZoneType::Board;
    const bool isMine = _view.IsMine(*card);
    const int32_t full = card->QueryAttribute(AttributeType::MaxHealth).Value;
    Stance& stance = _now.Stances[index];
    stance = {.Health = static_cast<int16_t>(isHere ? card->CurrentHealth : full),
              .Power = static_cast<int16_t>(card->QueryAttribute(AttributeType::Attack).Value)};
    for (const TraitOfKeyword& keyword : Traits) {
        if (card->Has(keyword.Attribute))
            stance.Traits |= keyword.Trait;
    }
    if (card->CurrentLaneIndex > 0)
        stance.Traits |= IsInRightLane;
    // Shackles hold until the end of the next turn.
    if (!isMine && card->Has(AttributeType::Freeze))
        stance.Traits |= IsHeld;
    const bool isIndestructible = card->Has(AttributeType::Indestructible) || card->Has(AttributeType::Immortal);
    // What can't be destroyed outlives the mark. Enchant keeps the same rule for marks that come
    // later.
    if (card->Has(AttributeType::MarkedForDeath) && !isIndestructible)
        stance.Traits |= IsDoomed;
    if (card->Has(AttributeType::CanOnlyAttackCreatures))
        stance.Traits |= SparesPlayers;
    _fighters.push_back({.Card = card,
                         .IsMine = isMine,
                         .IsAvatar = card->HasSubtype(CardSubtype::Avatar),
                         .FullHealth = full,
                         .SurvivesLethal = card->SurvivesLethal(),
                         .IsIndestructible = isIndestructible,
                         .CannotBeHealed = card->Has(AttributeType::NoHealing),
                         .CanAttack = !card->Has(AttributeType::CannotAttack),
                         .StrikesFirst = card->Has(AttributeType::FirstStrike),
                         .HitsBack = card->CanCardCounterAttack()});
    // Rest is what the card is worth beyond body and keywords. If the card is valued at 12 and its
    // stance at 8, Rest is 4; once wounds bring the stance down to 5, the creature counts as 9.
    // Both values must be taken at the same health, hence the override. Avatars need none, as
    // Count passes them over.
    if (!_fighters.back().IsAvatar)
        _fighters.back().Rest =
            ServerAiUtils::EvalCardValue(*card, {.HealthOverride = stance.Health, .IgnoreWinCheck = true}) -
            EvalStance(stance, _fighters.back().CanAttack);
    // Both calls read the fighter that was just pushed, and AddRewards may add a trait to its
    // stance, so they come after the two are written.
    AddRewards(index);
    AddLaneGifts(index);
    return index;
}

// Works out beforehand, for each lane, what the creature would get from standing there. Place adds
// the gift of the new lane in full, while ChangeLane applies the difference between the two lanes,
// since a creature on the board already has the gift of its own.
void Battle::AddLaneGifts(size_t fighter) {
    ServerCard& card = *_fighters[fighter].Card;
    if (!_hasLaneGifts || _fighters[fighter].IsAvatar)
        return;
    const ServerCardCatalog& catalog = *_view.GameState.CardCatalog;
    for (int32_t lane : {0, 1}) {
        LaneGift& gift = _fighters[fighter].Gifts[static_cast<size_t>(lane)];
        ForLaneRules(catalog, card.OwnerNetId, lane, [&](const LaneTrigger& rules) {
            for (const AuraEnchantment& aura : rules.AuraEnchantments) {
                const Arrival there(card, catalog, lane);
                if (!_view.Finds(aura.Selectors, card, card, LaneIdentifier::GetInvalid()))
                    continue;
                for (const EnchantmentAttributeModification& change : aura.Enchantment->AttributeModifications) {
                    if (change.AttributeName == AttributeType::Attack)
                        gift.Power += static_cast<int16_t>(change.Value);
                    else if (change.AttributeName == AttributeType::MaxHealth)
                        gift.Health += static_cast<int16_t>(change.Value);
                    else
                        gift.Traits |= TraitOf(change.AttributeName);
                }
            }
        });
    }
}

// Reads the card's texts once, so that a simulated fight needn't go through effects again. Only
// triggers that the simulation itself can set off are kept, with one Reward for each such text.
void Battle::AddRewards(size_t fighter) {
    for (const TriggeredEffect* text : _fighters[fighter].Card->TriggeredEffects) {
        if (text->TriggerType == EffectTriggerType::LastGaspTrigger && LosesMatch(*text)) {
            const PlayerState* owner = _view.GameState.FindOwner(_fighters[fighter].Card);
            // An owner whose match can't be ended that way has nothing to lose by this creature's
            // death.
            if (owner && owner->QueryAttribute(RareAttributeType::BlockMatchEnd).Value == 0) {
                // The list keeps the creature for good, while the trait belongs to a single
                // position, where Silence or Remove can take it away. Judge asks for both.
                _fateful.push_back(fighter);
                _now.Stances[fighter].Traits |= EndsMatch;
            }
        }
        if (!IsRune(text->TriggerType) && text->TriggerType != EffectTriggerType::Pilfer &&
            text->TriggerType != EffectTriggerType::Slay)
            continue;
        Reward reward{.Fighter = fighter, .Trigger = text->TriggerType};
        for (const Ptr<Effect>& effect : text->EffectGroup.Effects) {
            for (const CardEffectAction& action : effect->CardActions) {
                if (const auto* buff = dynamic_cast<const CardActions::Buff*>(action.Action.Get()))
                    reward.Growth = buff->Enchantment.Get();
                else if (const auto* change = dynamic_cast<const CardActions::ChangeCard*>(action.Action.Get()))
                    reward.Form = GameManager::Instance().GetCard(change->CardReference.CardIdReference).Get();
            }
            // A drawn card and one created in the hand count alike. A token that is created
            // elsewhere adds 0 here.
            for (const PlayerEffectAction& action : effect->PlayerActions) {
                if (const auto* draw = dynamic_cast<const PlayerActions::DrawCards*>(action.Action.Get()))
                    reward.Cards += draw->NumCards.ConstantValue;
                else if (const auto* creation = dynamic_cast<const PlayerActions::CreateToken*>(action.Action.Get()))
                    reward.Cards += creation->CreateInZoneType == GameZoneType::Hand;
            }
        }
        _rewards.push_back(reward);
    }
}

// Expects the creature to be counted in, since the changes below go through Alter.
void Battle::GiveReward(Position& position, const Reward& reward) const {
    const Stance& stance = position.Stances[reward.Fighter];
    // Whoever is dead, silenced or changed no longer has the text that promised the reward. This
    // also means that a text which changes its creature works once, even if a single blow breaks
    // two runes.
    if (stance.Health <= 0 || Is(stance, IsSilenced | HasChanged))
        return;
    if (reward.Growth)
        Enchant(position, reward.Fighter, *reward.Growth, 1);
    if (reward.Form)
        ChangeCard(position, reward.Fighter, *reward.Form);
    if (reward.Cards > 0)
        AddToHand(position, _fighters[reward.Fighter].IsMine, reward.Cards);
}

void Battle::RewardAttack(Position& position, size_t attacker, EffectTriggerType success) const {
    for (const Reward& reward : _rewards) {
        if (reward.Fighter == attacker && reward.Trigger == success)
            GiveReward(position, reward);
    }
}

// The game's own list of valid commands says who may attack whom, so the rules needn't be worked
// out for the board as it stands. FindTargets does that itself once the list no longer fits.
void Battle::AddTargets() {
    for (const CcgRpc::CardCommandState& command : _view.Commands.valid_commands()) {
        if (!CardCommandStateUtilities::LogicalAnd(&command, CardCommand::Attack))
            continue;
        const size_t attacker = Find(_view.Find(command.card_net_uid()));
        if (attacker == Nobody)
            continue;
        for (int32_t uid : command.attack_targets()) {
            const size_t target = Find(_view.Find(uid));
            if (target != Nobody && !_fighters[target].IsMine)
                _fighters[attacker].Targets.push_back(target);
        }
        // Without this trait FindTargets returns nothing, so a creature that has no target among
        // the fighters stays out unless an effect such as Charge adds the trait later.
        if (!_fighters[attacker].Targets.empty())
            _now.Stances[attacker].Traits |= MayAttack;
    }
}

// Creatures that the opponent may still play are expected where most of theirs are.
void Battle::AddNewcomers() {
    if (!_view.Opponent)
        return;
    // Each of the opponent's creatures casts a vote, -1 for the left lane and 1 for the right. Two
    // on the left and one on the right give -1, so the left is expected; a tie or an empty board
    // leads there as well.
    int32_t lane = 0;
    for (size_t i = 0; i < _fighters.size(); i++) {
        if (!_fighters[i].IsMine && !_fighters[i].IsAvatar)
            lane += LaneOf(_now.Stances[i]) == 0 ? -1 : 1;
    }
    lane = lane > 0 ? 1 : 0;
    const int32_t turn = _view.Me.QueryAttribute(AttributeType::TurnCount).Value;
    // Fractions are dropped: in turn 7 the sum is 1 + 0.4 * 7 = 3.8, so a creature with 3 power
    // and 3 health is expected.
    const auto size = static_cast<int16_t>(SizeOfNewcomer + GrowthOfNewcomer * static_cast<float>(turn));
    _newcomer = {.Health = size, .Power = size};
    if (lane > 0)
        _newcomer.Traits |= IsInRightLane;
    if (IsCovered(_view.Opponent->NetId, lane))
        _newcomer.Traits |= Hides;
    // Only the fighters are made here, without a card. JudgeAnswer writes the stance into its own
    // copy when a newcomer is due.
    for (size_t& index : _newcomers) {
        index = _fighters.size();
        _fighters.push_back({.FullHealth = size, .CanAttack = true, .HitsBack = true});
    }
}

size_t Battle::Find(const ServerCard* card) const {
    // Has to come before the search: newcomers and tokens have no card, so a null pointer would
    // find one of them.
    if (!card)
        return Nobody;
    const auto found = std::ranges::find(_fighters, card, &Fighter::Card);
    return found == _fighters.end() ? Nobody : static_cast<size_t>(found - _fighters.begin());
}

bool Battle::AnswersRunes(size_t fighter) const {
    return std::ranges::any_of(
        _rewards, [&](const Reward& reward) { return reward.Fighter == fighter && IsRune(reward.Trigger); });
}

// ---- Moves ----

std::vector<size_t> Battle::FindTargets(const Position& position, size_t attacker) const {
    std::vector<size_t> targets;
    const Fighter& fighter = _fighters[attacker];
    const Stance& stance = position.Stances[attacker];
    if (!Is(stance, MayAttack) || stance.Health <= 0)
        return targets;
    auto isAlive = [&](size_t target) { return position.Stances[target].Health > 0; };
    // Only those of its first lane are known.
    if (LaneOf(stance) == LaneOf(_now.Stances[attacker]))
        std::ranges::copy_if(fighter.Targets, std::back_inserter(targets), isAlive);
    // A living guard in the list still blocks the others, and an avatar in it shows that nothing
    // blocked the way, so in both cases the list holds good. If neither is left, for instance
    // because the last guard fell, others may have come into reach and the search starts afresh.
    const bool isAsBefore = std::ranges::any_of(
        targets, [&](size_t i) { return _fighters[i].IsAvatar || Is(position.Stances[i], Guards); });
    if (isAsBefore)
        return targets;
    targets.clear();
    bool isGuarded = false;
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Fighter& other = _fighters[i];
        const Stance& target = position.Stances[i];
        // Keep this order. Fighters without a card are turned down by IsInReach, because they
        // aren't alive here or stand on the attacker's side, and so Card isn't read for them.
        if (!IsInReach(position, attacker, i) || other.Card->Has(AttributeType::Untouchable) || !fighter.CanAttack)
            continue;
        // The first guard throws out whoever was collected before it, and from then on only guards
        // are added. A creature, an avatar and a guard, met in this order, leave just the guard.
        if (Is(target, Guards) && !isGuarded) {
            isGuarded = true;
            targets.clear();
        }
        if (Is(target, Guards) || !isGuarded)
            targets.push_back(i);
    }
    return targets;
}

size_t Battle::FindGuard(const Position& position, size_t lane) const {
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Stance& stance = position.Stances[i];
        if (!_fighters[i].IsMine && stance.Health > 0 && Is(stance, Guards) && LaneOf(stance) == lane &&
            !_fighters[i].Card->Has(AttributeType::Untouchable))
            return i;
    }
    return Nobody;
}

// An avatar can be reached from both lanes, a creature only from its own. Cover protects a
// creature unless it is a guard. Whether a guard blocks the way isn't asked here; the callers
// check that.
bool Battle::IsInReach(const Position& position, size_t attacker, size_t target) const {
    const Stance& stance = position.Stances[target];
    const Stance& attacking = position.Stances[attacker];
    return _fighters[target].IsMine != _fighters[attacker].IsMine && stance.Health > 0 &&
           (_fighters[target].IsAvatar ? !Is(attacking, SparesPlayers) : LaneOf(stance) == LaneOf(attacking)) &&
           (!Is(stance, Hides) || Is(stance, Guards));
}

// Adds a creature to what the position is judged by, or takes it out.
void Battle::Count(Position& position, size_t index, int32_t sign) const {
    // The share is worked out from the stance as it is at this moment. So a stance that has been
    // counted in must be taken out before it changes, or its old share stays in the totals. Alter
    // does this for a single fighter.
    const Fighter& fighter = _fighters[index];
    const Stance& stance = position.Stances[index];
    // The dead add nothing, so a death needs no step of its own: the creature is taken out alive,
    // and counting it in again has no effect.
    if (fighter.IsAvatar || stance.Health <= 0)
        return;
    Front& front = fighter.IsMine ? position.Mine : position.Theirs;
    // What is doomed still stands in the way of the other player's next attacks, if its owner's turn comes later.
    const bool isDoomed = Is(stance, IsDoomed);
    const size_t lane = LaneOf(stance);
    // A ward makes the guard harder to fight down: one with 3 health and a ward holds off 7 power.
    if (Is(stance, Guards) && (!isDoomed || fighter.IsMine))
        front.Guard[lane] += sign * (stance.Health + (Is(stance, Wards) ? WardOfGuard : 0));
    if (isDoomed)
        return;
    // The rest of one that can't attack also holds the power that it has no use for. Silence doesn't take that.
    const bool isSilenced = Is(stance, IsSilenced);
    const float worth = EvalStance(stance, fighter.CanAttack || isSilenced) + (isSilenced ? 0 : fighter.Rest);
    // The total is seen from my side. Taking out one of the opponent's creatures therefore raises
    // it.
    position.Creatures += static_cast<float>(fighter.IsMine ? sign : -sign) * worth;
    // Front.Power is what threatens the player, so creatures that are held or can't strike players
    // are left out, though they keep their worth and still guard.
    if (fighter.CanAttack && !Is(stance, IsHeld | SparesPlayers))
        front.Power[lane] += sign * (stance.Power - stance.PowerThisTurn);
}

template <class Change>
void Battle::Alter(Position& position, size_t fighter, Change change) const {
    // While the change runs the creature is out of the totals, so it may touch whatever Count
    // reads. It must not alter the same fighter again from within, as that would take it out
    // twice.
    Count(position, fighter, -1);
    change(position.Stances[fighter]);
    Count(position, fighter, 1);
}

// Tells whether damage got through. It writes to the stance without counting, so a creature has to
// be out of the totals when this is called.
bool Battle::Hurt(Position& position, size_t by, size_t target) const {
    const Fighter& victim = _fighters[target];
    const Stance& striking = position.Stances[by];
    Stance& stance = position.Stances[target];
    // A blow without power does nothing at all; in particular it doesn't use up a ward.
    if (striking.Power <= 0)
        return false;
    // A ward swallows the whole blow, however strong, and the answer false also keeps the attacker
    // from breaking through and draining.
    if (Is(stance, Wards)) {
        stance.Traits &= static_cast<uint16_t>(~Wards);
        return false;
    }
    // A power of 1 that kills takes a creature with 6 health down to 0. An avatar, or a creature
    // that survives such blows, takes plain damage and is left with 5.
    const bool isKilled = Is(striking, Kills) && !victim.IsAvatar && !victim.SurvivesLethal;
    stance.Health = static_cast<int16_t>(isKilled ? 0 : std::max(0, stance.Health - striking.Power));
    return true;
}

// Only attackers break through and drain.
void Battle::Strike(Position& position, size_t attacker, size_t target) const {
    const Stance& striking = position.Stances[attacker];
    // Must be worked out before Hurt lowers the health: 5 power against 3 health leaves 2 for the
    // player behind.
    const int32_t excess = striking.Power - position.Stances[target].Health;
    if (!Hurt(position, attacker, target))
        return;
    const bool isMine = _fighters[attacker].IsMine;
    const size_t enemy = isMine ? _theirAvatar : _myAvatar;
    const size_t friendly = isMine ? _myAvatar : _theirAvatar;
    // Avatars aren't part of the totals, so their health may be written directly. It can fall
    // below 0, which is why death is tested with <= 0. Attack breaks the runes afterwards.
    if (Is(striking, BreaksThrough) && excess > 0 && !_fighters[target].IsAvatar && enemy != Nobody)
        position.Stances[enemy].Health -= static_cast<int16_t>(excess);
    // The player is healed by the full power, even if the target had less health than that.
    if (Is(striking, Drains) && friendly != Nobody)
        Heal(position, friendly, striking.Power);
}

void Battle::Attack(Position& position, size_t attacker, size_t target) const {
    const int32_t healthBefore = position.Stances[target].Health;
    // Both stay out of the totals for the whole fight, because Strike and Hurt change the stances
    // directly.
    Count(position, attacker, -1);
    Count(position, target, -1);
    Stance& stance = position.Stances[attacker];
    const Stance& defending = position.Stances[target];
    // An attacker comes out of cover.
    stance.Traits &= static_cast<uint16_t>(~(MayAttack | Hides));
    const FightOrder order{.AttackerStrikesFirst = _fighters[attacker].StrikesFirst,
                           .DefenderStrikesFirst = _fighters[target].StrikesFirst};
    // Each step answers whether the one who was struck is dead, for the order to go by. The
    // references above show the stances as they are after each blow.
    order.Run(
        [&] {
            Strike(position, attacker, target);
            return defending.Health <= 0;
        },
        [&] {
            if (!_fighters[target].IsAvatar && _fighters[target].HitsBack)
                Hurt(position, target, attacker);
            return stance.Health <= 0;
        });
    // Both have to be back in the totals before runes and rewards, whose changes go through Alter
    // and take the creatures out again.
    Count(position, attacker, 1);
    Count(position, target, 1);
    // Is needed even if a creature was the target, as excess power may have reached the player
    // behind it.
    BreakRunes(position, _fighters[attacker].IsMine ? _theirAvatar : _myAvatar);
    // The avatar must really have lost health: a blow that a ward catches earns nothing.
    if (_fighters[target].IsAvatar && defending.Health < healthBefore)
        RewardAttack(position, attacker, EffectTriggerType::Pilfer);
    else if (defending.Health <= 0)
        RewardAttack(position, attacker, EffectTriggerType::Slay);
    Judge(position);
}

// Broken runes are gone for good, even if the player is healed at once.
void Battle::BreakRunes(Position& position, size_t avatar) const {
    // One loss of health can break several runes. If each stands for 5 health, three of them break
    // at 15, 10 and 5, so a fall from 16 to 9 breaks two: 9 <= 15 and 9 <= 10, but 9 > 5. Each of
    // them rewards the other side's creatures anew.
    if (avatar == Nobody)
        return;
    const bool isMine = _fighters[avatar].IsMine;
    int16_t& runes = isMine ? position.MyRunes : position.TheirRunes;
    const int32_t each = isMine ? _healthOfMyRune : _healthOfTheirRune;
    const int32_t health = position.Stances[avatar].Health;
    while (runes > 0 && health > 0 && health <= runes * each) {
        runes--;
        for (const Reward& reward : _rewards) {
            if (_fighters[reward.Fighter].IsMine != isMine && IsRune(reward.Trigger))
                GiveReward(position, reward);
        }
    }
}

void Battle::Fight(Position& position, size_t fighter, size_t target) const {
    // A fight uses up neither the creature's attack nor its cover. Attack removes both traits, so
    // those that were there are put back afterwards.
    const uint16_t before = position.Stances[fighter].Traits & (MayAttack | Hides);
    Attack(position, fighter, target);
    Alter(position, fighter, [&](Stance& stance) { stance.Traits |= before; });
}

// The card becomes a fighter on first use and is found again later, so that the same one can be
// tried in many positions.
void Battle::Summon(Position& position, ServerCard& creature, int32_t lane) {
    size_t index = Find(&creature);
    if (index == Nobody)
        index = Add(&creature);
    if (index == Nobody)
        return;
    Stance stance = _now.Stances[index];
    // The creature isn't there yet in any other position.
    _now.Stances[index].Health = 0;
    // With no health and this trait, Judge would take the creature for one whose death has just
    // ended the match. The trait is gone from _now after the first call, so for the new stance it
    // is restored from _fateful.
    _now.Stances[index].Traits &= static_cast<uint16_t>(~EndsMatch);
    if (std::ranges::count(_fateful, index) > 0)
        stance.Traits |= EndsMatch;
    // An earlier call has left the health in _now at 0, so it can't be taken from there.
    stance.Health = static_cast<int16_t>(_fighters[index].FullHealth);
    if (creature.Has(AttributeType::Charge))
        stance.Traits |= MayAttack;
    Place(position, index, stance, lane);
}

// A slot of the same token is used again if that token is dead or absent in this position; two
// that live side by side need two slots. Returns Nobody when the list is full.
size_t Battle::SummonToken(Position& position, const Card& token, int32_t lane) {
    size_t index = 0;
    while (index < _fighters.size() && (_fighters[index].Token != &token || position.Stances[index].Health > 0))
        index++;
    if (index >= MostFighters)
        return Nobody;
    const Stance stance = StanceOf(token);
    // The fighter has to exist before Place, which reads its gifts.
    if (index == _fighters.size())
        _fighters.push_back(
            {.Token = &token, .IsMine = true, .FullHealth = stance.Health, .CanAttack = true, .HitsBack = true});
    Place(position, index, stance, lane);
    return index;
}

// Whether creatures that come there are covered.
bool Battle::IsCovered(PlayerUniqueId player, int32_t lane) const {
    const ServerCardCatalog& catalog = *_view.GameState.CardCatalog;
    return catalog.QueryCreatureBoardLaneType(player, lane) == CardLaneType::Stealth ||
           catalog.QueryCreatureBoardExtraLaneType(player, lane) == CardLaneType::Stealth;
}

// Writes over the slot without taking anything out, so whoever had it must not be counted any
// more. The stance comes without the gift of a lane, which is added here in full. Cover is given
// by _coversMine, so this is for my own creatures.
void Battle::Place(Position& position, size_t fighter, Stance stance, int32_t lane) const {
    stance.Traits &= static_cast<uint16_t>(~IsInRightLane);
    if (lane > 0)
        stance.Traits |= IsInRightLane;
    const size_t side = lane > 0 ? 1 : 0;
    const LaneGift& gift = _fighters[fighter].Gifts[side];
    stance.Power += gift.Power;
    stance.Health += gift.Health;
    stance.Traits |= gift.Traits;
    if (_coversMine[side] && !Is(stance, Guards))
        stance.Traits |= Hides;
    position.Stances[fighter] = stance;
    Count(position, fighter, 1);
}

// Starts from the capacity and subtracts my creatures that live in this position, so one that fell
// in a simulated attack makes room. An unknown zone or lane has none.
int32_t Battle::FindRoom(const Position& position, int32_t lane) const {
    const GameZone* zone = _view.GameState.CardCatalog->FindGameZone(_view.Me.NetId, GameZoneName::CreatureBoard);
    if (!zone || static_cast<size_t>(lane) >= zone->LaneList.size())
        return 0;
    int32_t room = zone->LaneList[static_cast<size_t>(lane)]->GetCapacity();
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Stance& stance = position.Stances[i];
        room -= _fighters[i].IsMine && !_fighters[i].IsAvatar && stance.Health > 0 &&
                LaneOf(stance) == static_cast<size_t>(lane);
    }
    return std::max(0, room);
}

void Battle::Equip(Position& position, size_t bearer, const ServerCard& item) const {
    Alter(position, bearer, [&](Stance& stance) {
        stance.Power += static_cast<int16_t>(item.QueryAttribute(AttributeType::Attack).Value);
        // Is added to the health that is left, so wounds stay: a creature with 2 of 5 health and
        // an item of 2 goes on with 4.
        stance.Health += static_cast<int16_t>(item.QueryAttribute(AttributeType::MaxHealth).Value);
        for (const TraitOfKeyword& keyword : Traits) {
            if (item.Has(keyword.Attribute))
                stance.Traits |= keyword.Trait;
        }
    });
}

void Battle::Damage(Position& position, size_t target, int32_t amount) const {
    // Damage of nothing must not use up a ward.
    if (amount <= 0)
        return;
    Alter(position, target, [&](Stance& stance) {
        if (Is(stance, Wards))
            stance.Traits &= static_cast<uint16_t>(~Wards);
        else
            stance.Health = static_cast<int16_t>(std::max(0, stance.Health - amount));
    });
    if (_fighters[target].IsAvatar)
        BreakRunes(position, target);
}

// Deals just the damage that brings the health down to where the next rune breaks. With 22 health
// and three runes of 5 each, that is 22 - 15 = 7.
void Battle::BreakNextRune(Position& position, size_t avatar) const {
    const bool isMine = _fighters[avatar].IsMine;
    const int32_t left = isMine ? position.MyRunes * _healthOfMyRune : position.TheirRunes * _healthOfTheirRune;
    Damage(position, avatar, position.Stances[avatar].Health - left);
}

void Battle::Heal(Position& position, size_t target, int32_t amount) const {
    if (_fighters[target].CannotBeHealed)
        return;
    Alter(position, target, [&](Stance& stance) {
        const int32_t healed = stance.Health + amount;
        const bool hasLimit = !_fighters[target].IsAvatar;
        // A creature is healed up to its full health but isn't lowered to it: one that was raised
        // to 7 with a full health of 5 stays at 7. Players have no upper limit.
        stance.Health = static_cast<int16_t>(
            hasLimit ? std::min(healed, std::max<int32_t>(stance.Health, _fighters[target].FullHealth)) : healed);
    });
}

// Extra goes into Worth as it is: two cards for me add 9.2, one for the opponent takes off 4.6.
void Battle::AddToHand(Position& position, bool isMine, int32_t count) const {
    position.Extra += CardInHand * static_cast<float>(isMine ? count : -count);
}

// The trait EndsMatch stays, so destroying such a creature costs its owner the match at the next
// Judge.
void Battle::Destroy(Position& position, size_t target) const {
    if (!_fighters[target].IsIndestructible)
        Alter(position, target, [](Stance& stance) { stance.Health = 0; });
}

// The creature leaves without dying. EndsMatch is cleared so that Judge doesn't mistake this for a
// death, and being indestructible is no help.
void Battle::Remove(Position& position, size_t target) const {
    Alter(position, target, [](Stance& stance) {
        stance.Health = 0;
        stance.Traits &= static_cast<uint16_t>(~EndsMatch);
    });
}

void Battle::Enchant(Position& position, size_t target, const Enchantment& enchantment, int32_t stacks) const {
    using enum EnchantmentAttributeModificationType;
    Alter(position, target, [&](Stance& stance) {
        for (const EnchantmentAttributeModification& change : enchantment.AttributeModifications) {
            auto modify = [&](int32_t value) {
                switch (change.ModificationType) {
                    // Inside this function Add means the enumerator, which hides the method of the
                    // same name. Of all the kinds, this is the one that the number of stacks
                    // multiplies.
                    case Add:
                        return value + stacks * change.Value;
                    case Multiply:
                        return value * change.Value;
                    case Set:
                    case ModifySet:
                        return change.Value;
                    case Max:
                        return std::max(value, change.Value);
                    case Min:
                        return std::min(value, change.Value);
                }
                return value;
            };
            if (change.AttributeName == AttributeType::Attack) {
                const int32_t power = std::max(0, modify(stance.Power));
                // Remembers which part is lent: 3 power raised by 2 until the end of the turn
                // becomes 5, with a PowerThisTurn of 2. EvalStance, Count and JudgeAnswer subtract
                // it again.
                if (enchantment.ExpiresAtEndOfTurn)
                    stance.PowerThisTurn += static_cast<int16_t>(power - stance.Power);
                stance.Power = static_cast<int16_t>(power);
            } else if (change.AttributeName == AttributeType::MaxHealth) {
                // Works on the health that is left. A creature that comes down to 0 is dead and
                // drops out of the totals when Alter counts it again.
                stance.Health = static_cast<int16_t>(std::max(0, modify(stance.Health)));
            } else if (const uint16_t trait = TraitOf(change.AttributeName)) {
                if (trait != IsDoomed || !_fighters[target].IsIndestructible)
                    stance.Traits |= trait;
            }
        }
    });
}

void Battle::Give(Position& position, size_t target, uint16_t traits) const {
    Alter(position, target, [&](Stance& stance) { stance.Traits |= traits; });
}

// Takes the keywords, the mark of death and the fateful last gasp, but leaves power, health, lane
// and shackles. IsSilenced makes Count drop Rest and GiveReward refuse rewards.
void Battle::Silence(Position& position, size_t target) const {
    Alter(position, target, [&](Stance& stance) {
        stance.Traits &= static_cast<uint16_t>(~(AllKeywords | IsDoomed | EndsMatch));
        stance.Traits |= IsSilenced;
    });
}

void Battle::ChangeLane(Position& position, size_t target) const {
    const std::array<LaneGift, 2>& gifts = _fighters[target].Gifts;
    Alter(position, target, [&](Stance& stance) {
        // Has to be read before the trait is flipped, since LaneOf goes by it.
        const LaneGift& before = gifts[LaneOf(stance)];
        stance.Traits ^= IsInRightLane;
        const LaneGift& after = gifts[LaneOf(stance)];
        stance.Power += after.Power - before.Power;
        // A move can't kill: one with 2 health that loses a gift of 3 is left with 1.
        stance.Health = static_cast<int16_t>(std::max(1, stance.Health + after.Health - before.Health));
        stance.Traits &= static_cast<uint16_t>(~before.Traits);
        stance.Traits |= after.Traits;
    });
}

// The card takes another form. What effects have added to it stays.
void Battle::ChangeCard(Position& position, size_t target, const ::Card& form) const {
    // Just the difference between the two definitions is applied. A 3/3 that stands at 4 power and
    // 2 health and turns into a 5/5 becomes 6 power and 4 health, so both its bonus and its wound
    // remain. HasChanged ends the rewards of the old text.
    const Fighter& fighter = _fighters[target];
    const Stance before = StanceOf(fighter.Token ? *fighter.Token : *fighter.Card->GetCard());
    const Stance after = StanceOf(form);
    Alter(position, target, [&](Stance& stance) {
        stance.Health += after.Health - before.Health;
        stance.Power += after.Power - before.Power;
        stance.Traits &= static_cast<uint16_t>(~before.Traits);
        stance.Traits |= after.Traits | HasChanged;
    });
}

// Keywords come from the table; the switch adds states that have no keyword worth of their own. An
// attribute without a trait gives 0, which changes nothing when it is merged into a stance.
uint16_t Battle::TraitOf(AttributeType attribute) {
    if (auto found = Lists::Find(Traits, attribute, &TraitOfKeyword::Attribute))
        return found->Trait;
    switch (attribute) {
        case AttributeType::MarkedForDeath:
            return IsDoomed;
        case AttributeType::Freeze:
        case AttributeType::CannotAttack:
            return IsHeld;
        case AttributeType::CanOnlyAttackCreatures:
            return SparesPlayers;
        case AttributeType::Charge:
            return MayAttack;
        default:
            return 0;
    }
}

// ---- Worth ----

bool Battle::IsOver(const Position& position) const {
    // A player without a known avatar can't be found dead.
    auto isDead = [&](size_t avatar) { return avatar != Nobody && position.Stances[avatar].Health <= 0; };
    return isDead(_myAvatar) || isDead(_theirAvatar);
}

// Makes the creature's best attack, if there is one that does any good.
void Battle::AttackWell(Position& position, size_t attacker) const {
    // Tries each target on a copy and compares the outcome with position.Worth, which therefore
    // has to be up to date. MayAttack isn't asked for, as this serves turns that are still to
    // come.
    const Fighter& fighter = _fighters[attacker];
    const Stance& stance = position.Stances[attacker];
    if (fighter.IsAvatar || stance.Power <= 0 || !fighter.CanAttack || stance.Health <= 0 || Is(stance, IsHeld))
        return;
    const bool isGuarded = (fighter.IsMine ? position.Theirs : position.Mine).Guard[LaneOf(stance)] > 0;
    size_t target = Nobody;
    float best = position.Worth;
    for (size_t i = 0; i < _fighters.size(); i++) {
        if (!IsInReach(position, attacker, i) || (isGuarded && !Is(position.Stances[i], Guards)))
            continue;
        Position next = position;
        Attack(next, attacker, i);
        // My creatures look for a higher worth, the opponent's for a lower one. An attack that
        // changes nothing isn't made, because the comparison is strict.
        if (fighter.IsMine ? next.Worth > best : next.Worth < best) {
            best = next.Worth;
            target = i;
        }
    }
    if (target != Nobody)
        Attack(position, attacker, target);
}

// The wind takes one creature by chance, so only the move of a lone one is foreseen.
void Battle::BlowAway(Position& position) const {
    for (size_t lane : {0, 1}) {
        if (!_isWindy[lane])
            continue;
        // Creatures of both players count, so one on each side of a lane is already too many to
        // foresee who moves.
        size_t alone = Nobody;
        int32_t count = 0;
        for (size_t i = 0; i < _fighters.size(); i++) {
            const Stance& stance = position.Stances[i];
            if (_fighters[i].IsAvatar || stance.Health <= 0 || LaneOf(stance) != lane)
                continue;
            alone = i;
            count++;
        }
        if (count == 1)
            ChangeLane(position, alone);
    }
}

// Picks the weakest creature that can fell the guard with one blow, so that stronger ones are left
// for what stands behind it. Against 4 health, with attackers of 4, 6 and 1 where the last one
// kills by touch, it is the one with 1. A ward would stop the blow, so then there is nobody.
size_t Battle::FindBreaker(const Position& position, size_t guard) const {
    const Stance& guarding = position.Stances[guard];
    size_t weakest = Nobody;
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Stance& stance = position.Stances[i];
        const bool canBreak = _fighters[i].IsMine != _fighters[guard].IsMine && !_fighters[i].IsAvatar &&
                              _fighters[i].CanAttack && stance.Health > 0 && stance.Power > 0 && !Is(stance, IsHeld) &&
                              LaneOf(stance) == LaneOf(guarding) && !Is(guarding, Wards) &&
                              (stance.Power >= guarding.Health || Is(stance, Kills));
        if (canBreak && (weakest == Nobody || stance.Power < position.Stances[weakest].Power))
            weakest = i;
    }
    return weakest;
}

void Battle::PlayTurn(Position& position, bool isMine) const {
    auto alterWhoever = [&](uint16_t traits, auto change) {
        for (size_t i = 0; i < _fighters.size(); i++) {
            if (_fighters[i].IsMine == isMine && position.Stances[i].Health > 0 && Is(position.Stances[i], traits))
                Alter(position, i, change);
        }
    };
    // Cover ends when its owner's turn begins, and what is doomed dies at the same time, before it
    // can attack.
    alterWhoever(Hides | IsDoomed, [](Stance& stance) {
        stance.Traits &= static_cast<uint16_t>(~Hides);
        if (Is(stance, IsDoomed))
            stance.Health = 0;
    });
    BlowAway(position);
    position.IsMyTurnNext = !isMine;
    // AttackWell measures each attack against the present worth, so it must already reflect the
    // deaths, the wind and whose turn is next.
    Judge(position);
    // One for each lane. These attack first, because a fallen guard opens the way for the others.
    size_t breakers[] = {Nobody, Nobody};
    for (size_t i = 0; i < _fighters.size(); i++) {
        const Stance& stance = position.Stances[i];
        size_t& breaker = breakers[LaneOf(stance)];
        if (_fighters[i].IsMine == isMine || stance.Health <= 0 || !Is(stance, Guards) || breaker != Nobody)
            continue;
        breaker = FindBreaker(position, i);
        if (breaker != Nobody)
            AttackWell(position, breaker);
    }
    for (size_t i = 0; i < _fighters.size(); i++) {
        // The breakers have had their turn above and mustn't attack twice.
        if (_fighters[i].IsMine == isMine && i != breakers[0] && i != breakers[1])
            AttackWell(position, i);
    }
    // Comes last, so that the shackles still hold during the attacks above.
    alterWhoever(IsHeld, [](Stance& stance) { stance.Traits &= static_cast<uint16_t>(~IsHeld); });
}

float Battle::JudgeAnswer(const Position& position) const {
    if (!_view.Attention.ForeseesAnswer || _myAvatar == Nobody || _theirAvatar == Nobody || IsOver(position))
        return position.Worth;
    Position next = position;
    // The totals needn't be counted anew: they are built from power minus the power of this turn,
    // and 5 - 2 is the same as 3 - 0.
    for (Stance& stance : next.Stances) {
        stance.Power -= stance.PowerThisTurn;
        stance.PowerThisTurn = 0;
    }
    // The weights add up to 1. With three turns the position itself has 0.35, the first turn 0.65
    // * 0.4 = 0.26, the second 0.39 * 0.4 = 0.156, and the last takes all that remains, 0.234. If
    // the match ends sooner, that turn takes the remainder.
    float worth = (1 - ForeseenShare) * position.Worth;
    float share = ForeseenShare;
    for (size_t turn = 0; turn < TurnsForeseen; turn++) {
        const bool isMine = turn % 2 == 1;
        PlayTurn(next, isMine);
        const bool isLast = turn + 1 == TurnsForeseen || IsOver(next);
        // A victory or defeat in the opponent's very next turn counts in full; later ones are
        // limited in both directions.
        const float reached = turn == 0 ? next.Worth : std::clamp(next.Worth, -LaterVictory, LaterVictory);
        worth += share * (isLast ? 1 : 1 - LaterShare) * reached;
        if (isLast)
            break;
        share *= LaterShare;
        if (!isMine) {
            // Turns 0, 2 and so on are the opponent's, which gives the slots 0, 1 and so on. The
            // newcomer arrives after the attacks of that turn, so it can be attacked in my turn
            // before it strikes itself. It is written directly and must be counted by hand.
            const size_t newcomer = _newcomers[turn / 2];
            next.Stances[newcomer] = _newcomer;
            Count(next, newcomer, 1);
        }
    }
    return worth;
}

float Battle::JudgeHealth(const Position& position, bool isMine) const {
    const size_t avatar = isMine ? _myAvatar : _theirAvatar;
    if (avatar == Nobody)
        return 0;
    const int32_t health = position.Stances[avatar].Health;
    if (health <= 0)
        return -Victory;
    const float life = std::min<float>(static_cast<float>(health), FullLife);
    // Worth 30 at 30 health, about 29 at 20, 19.5 at 5 and 10 at 1. So the first ten points lost
    // cost about 1, and the fall from 5 to 1 costs over 9. At 40 health it is 30.5.
    float worth = EachLife * (2 * std::sqrt(FullLife * life) - life) + SpareLife * (static_cast<float>(health) - life);
    const int32_t blow = isMine ? FindBlow(position.Theirs, position.Mine) : FindBlow(position.Mine, position.Theirs);
    if (!_view.Attention.SeesDanger)
        return worth - Unease * static_cast<float>(blow);
    // True if the other side moves next, so that its blow falls before this player can do
    // something about it.
    const bool isNext = isMine != position.IsMyTurnNext;
    const float danger = static_cast<float>(blow) / static_cast<float>(health);
    // With 10 health and a blow of 5 before the player's turn, this costs 30 * 0.5 = 15. A blow of
    // 15 costs 30 here and 22 + 20 * 0.5 = 32 below. If the player moves first, it is 13 + 3 = 16.
    worth -= (isNext ? NextBlow : LaterBlow) * std::min(danger, 1.0f);
    if (danger >= 1)
        worth -= isNext ? DeadlyBlow + Overkill * std::min(danger - 1, 1.0f) : LaterDeath;
    return worth;
}

// Brings Worth up to date from the totals; it has to run after a series of changes before Worth is
// compared.
void Battle::Judge(Position& position) const {
    // Comes before the health is judged, because the death of such a creature sets its owner's
    // health to 0.
    for (size_t fighter : _fateful) {
        const size_t avatar = _fighters[fighter].IsMine ? _myAvatar : _theirAvatar;
        if (position.Stances[fighter].Health <= 0 && Is(position.Stances[fighter], EndsMatch) && avatar != Nobody)
            position.Stances[avatar].Health = 0;
    }
    position.Worth = position.Extra + position.Creatures + JudgeHealth(position, true) - JudgeHealth(position, false);
    // Counts the runes that have been broken since the real position, so _now itself gets nothing
    // for those that broke earlier in the match.
    if (_view.Attention.MindsRunes)
        position.Worth += BrokenRune * static_cast<float>(_now.TheirRunes - position.TheirRunes);
}
