#include "rules/ai/MovePlanner.h"

#include <algorithm>

#include "config/GameManager.h"
#include "match/protocol/CardCommand.h"
#include "rules/ai/AiWeighting.h"
#include "rules/ai/Battle.h"
#include "rules/ai/Rescue.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace MovePlanner {

namespace {

// In points of worth. Computers that played each other found these the best.
constexpr float CardInHand = 2;
constexpr float UseOfRing = 1;
// Strong creatures and those that can attack make more of what they get.
constexpr float StrongTarget = 0.1f;
constexpr float RestingTarget = 0.5f;
// How much the opponent's answer has to say in the choice of a place.
constexpr float PlaceShare = 0.5f;
constexpr float UnaimedShare = 0.8f;
constexpr float GuardedPower = 0.3f;
constexpr float FreePower = 0.1f;

int32_t CostOf(const ServerCard& card) {
    return card.QueryAttribute(AttributeType::ManaCost).Value;
}

bool HasSay(const FullAiWeight& weight) {
    return !weight.CommonWeights.empty() || !weight.LocalWeights.empty();
}

// ---- Targets ----

// Whom the text of a card finds by itself. What is no text of a card in the hand may mean anybody.
bool IsMeant(const AiView& view, ServerCard& source, ServerCard& creature, const LaneIdentifier& lane) {
    const PlayCardAbility* text = CardCommandUtilities::FindPlayAbility(source, view.Me);
    if (!text || source.CurrentGameZoneType == GameZoneType::Board)
        return !lane.IsValid() || creature.CurrentLaneIndex == lane.LaneIndex;
    return std::ranges::any_of(text->EffectGroup.Effects, [&](const Ptr<Effect>& effect) {
        return std::ranges::any_of(effect->CardActions, [&](const CardEffectAction& action) {
            return view.Finds(action.Selectors, source, creature, lane);
        });
    });
}

// Effects that find their own targets are weighed as if they were aimed at each creature that they find.
float WeighCreatures(const AiView& view, const FullAiWeight& weight, ServerCard& source, const LaneIdentifier& lane) {
    float points = 0;
    for (const PlayerState* player : view.GameState.Players) {
        for (ServerCard* creature :
             view.GameState.CardCatalog->GatherCardsInZone(player->NetId, GameZoneName::CreatureBoard)) {
            const float worth = view.WeighTarget(weight, source, creature);
            if (worth != 0 && IsMeant(view, source, *creature, lane))
                points += worth;
        }
    }
    return points;
}

float WeighLane(const AiView& view, const FullAiWeight& weight, ServerCard& source, CcgRpc::BoardLaneTarget target) {
    const LaneIdentifier lane = CardCommandUtilities::FindTargetedLane(target, view.Me, view.Opponent);
    const float points = view.WeighTarget(weight, source, nullptr, lane);
    return Rescue::Weigh(view, weight, source, nullptr, lane) +
           (points != 0 ? points : WeighCreatures(view, weight, source, lane));
}

// What lasts for this turn only is lost on a creature that can't attack any more.
bool IsTooLate(const FullAiWeight& weight, const ServerCard& target) {
    using enum CommonAiWeight::CommonWeightType;
    return !target.CanCardAttack(false) && std::ranges::any_of(weight.CommonWeights, [](const CommonWeightInfo& info) {
        return info.WeightType == TempPowerBuff || info.WeightType == GiveLethalTemp;
    });
}

float WeighCard(const AiView& view, const FullAiWeight& weight, ServerCard& source, ServerCard& target) {
    if (!HasSay(weight))
        return 1.0f + 0.1f * view.Worth(target);
    float points = view.WeighTarget(weight, source, &target);
    if (target.HasSubtype(CardSubtype::Avatar)) {
        // Attacks do the rest.
        const auto needed = static_cast<float>(target.CurrentHealth - view.Battle->FindPower(Battle::Reach::Opponent));
        return !view.IsMine(target) && points > 0 && points >= needed ? Battle::Victory : points;
    }
    if (view.IsMine(target) && points > 0 && target.CurrentGameZoneName == GameZoneName::CreatureBoard) {
        if (IsTooLate(weight, target))
            return 0;
        points += StrongTarget * view.Worth(target) - (target.CanCardAttack(false) ? 0 : RestingTarget);
    }
    return points + Rescue::Weigh(view, weight, source, &target);
}

float WeighUnaimed(const AiView& view, const FullAiWeight& weight, ServerCard& source) {
    using enum CommonAiWeight::CommonWeightType;
    const float points = view.WeighTarget(weight, source, nullptr);
    const bool hurtsOpponent = std::ranges::any_of(
        weight.CommonWeights, [](const CommonWeightInfo& info) { return info.WeightType == DamageEnemyPlayer; });
    if (hurtsOpponent && view.Opponent && points >= static_cast<float>(view.HealthOf(view.Opponent)))
        return Battle::Victory;
    return Rescue::Weigh(view, weight, source, nullptr) +
           (points != 0 ? points : UnaimedShare * WeighCreatures(view, weight, source, LaneIdentifier::GetInvalid()));
}

// ---- Places ----

// How well a creature stands there.
float JudgeLane(const AiView& view, const ServerCard& creature, int32_t lane) {
    const ServerCardCatalog& catalog = *view.GameState.CardCatalog;
    float worth = 0;
    for (CardLaneType type : {catalog.QueryCreatureBoardLaneType(view.Me.NetId, lane),
                              catalog.QueryCreatureBoardExtraLaneType(view.Me.NetId, lane)}) {
        if (Ptr<LaneTrigger> rules = GameManager::Instance().GetLane(type))
            worth += static_cast<float>(rules->LaneWeight);
    }
    const auto threat = static_cast<float>(view.PowerOf(view.Opponent, lane));
    const auto power = static_cast<float>(creature.QueryAttribute(AttributeType::Attack).Value);
    if (creature.QueryAttribute(AttributeType::Taunt).Value > 0)
        return worth + GuardedPower * threat;
    // Where it meets less, it hits the opponent more often.
    return worth + FreePower * std::max(0.0f, power - threat);
}

// Whom to give up for a place in a full lane.
ServerCard* FindCheapest(const AiView& view, GameZoneName zone, int32_t lane) {
    ServerCard* cheapest = nullptr;
    for (int32_t uid : view.Commands.full_lane_card_uids()) {
        ServerCard* card = view.Find(uid);
        if (!card || card->CurrentGameZoneName != zone || card->CurrentLaneIndex != lane ||
            card->QueryAttribute(AttributeType::Indestructible).Value > 0)
            continue;
        if (!cheapest || view.Worth(*card) < view.Worth(*cheapest))
            cheapest = card;
    }
    return cheapest;
}

// Chooses the lane. False when there is no place that is worth it.
bool ChoosePlace(const AiView& view, const ServerCard& card, const CcgRpc::CardCommandState& command, AiMove& move) {
    const GameZoneName zone = card.FindGameZoneName(GameZoneType::Board);
    const float worthOfCard = move.Worth;
    bool isFound = false;
    for (int32_t lane = 0; lane < view.GameState.CardCatalog->FindLaneCount(zone, view.Me.NetId); lane++) {
        if (!BoardLaneMaskUtilities::IsLaneSet({command.valid_board_lanes()}, lane))
            continue;
        float worth = worthOfCard;
        if (zone == GameZoneName::CreatureBoard) {
            if (view.Attention.ForeseesAnswer)
                worth += PlaceShare * (view.Battle->JudgePlace(card, lane) - worthOfCard);
            worth += JudgeLane(view, card, lane);
        }
        const ServerCard* sacrifice = nullptr;
        if (BoardLaneMaskUtilities::IsLaneSet({command.full_board_lanes()}, lane)) {
            sacrifice = FindCheapest(view, zone, lane);
            if (!sacrifice || sacrifice->NetUid.Id == move.Decision.target_card_net_uid())
                continue;
            worth -= view.Worth(*sacrifice) + 1;
        }
        if (isFound && worth <= move.Worth)
            continue;
        isFound = true;
        move.Worth = worth;
        move.Decision.set_lane_index(lane);
        move.Decision.clear_discard_card_net_uids();
        if (sacrifice)
            move.Decision.add_discard_card_net_uids(sacrifice->NetUid.Id);
    }
    return isFound;
}

// The strongest creature makes the most of an item.
bool ChooseBearer(const AiView& view, const CcgRpc::CardCommandState& command, AiMove& move) {
    const ServerCard* best = nullptr;
    for (int32_t uid : command.equip_targets()) {
        const ServerCard* creature = view.Find(uid);
        if (creature && (!best || view.Worth(*creature) > view.Worth(*best)))
            best = creature;
    }
    if (!best)
        return false;
    move.Decision.set_equip_card_net_uid(best->NetUid.Id);
    return true;
}

// ---- Single moves ----

// Sets the target. False when the text needs one and would do harm.
bool Aim(const AiView& view, ServerCard& card, const FullAiWeight& weight, const AiTargetRules& rules,
         PlayTargetingType targeting, const google::protobuf::RepeatedField<int32_t>& cardUids,
         const google::protobuf::RepeatedField<int>& lanes, AiMove& move) {
    if (targeting == PlayTargetingType::NoTarget) {
        move.Worth += WeighUnaimed(view, weight, card);
        return true;
    }
    const std::optional<AiTarget> target = FindBestTarget(view, card, weight, rules, cardUids, lanes);
    if (!target || target->Worth <= 0)
        return targeting == PlayTargetingType::OptionalTarget;
    move.Worth += target->Worth;
    move.Decision.set_target_card_net_uid(target->CardUid);
    move.Decision.set_lane_target(target->Lane);
    return true;
}

float FindOrder(const ServerCard& card, const FullAiWeight& weight) {
    const int32_t fixed = card.QueryAttribute(RareAttributeType::PlayOrderOverride).Value;
    if (fixed > 0)
        return static_cast<float>(fixed);
    return std::min(AiWeighting::CalculatePlayOrder(card.GetCard()->PlayWeight),
                    AiWeighting::CalculatePlayOrder(weight));
}

std::optional<AiMove> FindBestPlay(const AiView& view, ServerCard& card, const CcgRpc::CardCommandState& command) {
    static const FullAiWeight Nothing;
    AiMove move{.Cost = CostOf(card)};
    move.Decision.set_type(CcgRpc::PLAY);
    move.Decision.set_actor_card_net_uid(card.NetUid.Id);
    move.Decision.set_lane_index(-1);
    move.Decision.set_position_index(-1);

    const PlayCardAbility* text = CardCommandUtilities::FindPlayAbility(card, view.Me);
    const FullAiWeight& weight = text ? text->ActionTargetWeight : Nothing;
    move.Order = FindOrder(card, weight);
    const FullAiWeight& playWeight = card.GetCard()->PlayWeight;
    move.Worth = view.WeighTarget(playWeight, card, nullptr);
    const bool isSpell = card.HasSubtype(CardSubtype::Spell);
    // What content has nothing to say about is worth its price.
    if (!isSpell || (!HasSay(weight) && !HasSay(playWeight)))
        move.Worth += view.Worth(card);
    // The target of an item's text is asked for later.
    if (text && command.equip_targets().empty() &&
        !Aim(view, card, weight, text->AiTargetRules, text->PlayTargetingType, command.play_targets(),
             command.lane_targets(), move))
        return {};
    if (isSpell) {
        move.Worth -= CardInHand;
        return move.Worth > 0 ? std::optional(move) : std::nullopt;
    }
    if (card.HasSubtype(CardSubtype::Item) && !ChooseBearer(view, command, move)) {
        if (command.lane_targets().empty())
            return {};
        move.Decision.set_lane_target(static_cast<CcgRpc::BoardLaneTarget>(command.lane_targets(0)));
    } else if (!card.HasSubtype(CardSubtype::Item) && !ChoosePlace(view, card, command, move)) {
        return {};
    }
    return move.Worth > 0 ? std::optional(move) : std::nullopt;
}

std::optional<AiMove> FindBestAbility(const AiView& view, ServerCard& card, const CcgRpc::CardCommandState& command) {
    const ActivatedAbility& ability = *card.ActivatedAbility;
    AiMove move{.Worth = HasSay(ability.AbilityWeight) ? 0.0f : 1.0f, .Order = FindOrder(card, ability.AbilityWeight)};
    move.Decision.set_type(CcgRpc::ACTIVATE);
    move.Decision.set_actor_card_net_uid(card.NetUid.Id);
    const bool isAimed = Aim(view, card, ability.AbilityWeight, ability.AiTargetRules, ability.TargetingType,
                             command.active_ability_targets(), command.lane_targets(), move);
    return isAimed && move.Worth > 0 ? std::optional(std::move(move)) : std::nullopt;
}

// ---- The whole turn ----

struct Plan {
    float Worth = 0;
    std::vector<const AiMove*> Moves;
};

Plan MakePlan(const AiView& view, const std::vector<AiMove>& moves, int32_t mana) {
    if (!view.Attention.PlansTurn) {
        Plan plan;
        for (const AiMove& move : moves) {
            if (move.Cost <= mana && move.Worth > plan.Worth)
                plan = {move.Worth, {&move}};
        }
        return plan;
    }
    // The best for each amount of magica.
    std::vector<Plan> best(static_cast<size_t>(std::max(0, mana)) + 1);
    for (const AiMove& move : moves) {
        const auto cost = static_cast<size_t>(std::max(0, move.Cost));
        for (size_t budget = best.size(); budget-- > cost;) {
            const Plan& rest = best[budget - cost];
            if (rest.Worth + move.Worth <= best[budget].Worth)
                continue;
            Plan more = rest;
            more.Worth += move.Worth;
            more.Moves.push_back(&move);
            best[budget] = std::move(more);
        }
    }
    return best.back();
}

// The ring adds what is missing for one more card, or for a better one.
bool IsRingWorthIt(const AiView& view, const std::vector<AiMove>& moves, int32_t mana, float worthWithout) {
    const auto& commands = view.Commands.valid_commands();
    if (!view.Attention.UsesRing || std::ranges::none_of(commands, [](const CcgRpc::CardCommandState& command) {
            return CardCommandStateUtilities::LogicalAnd(&command, CardCommand::UseRing) != 0;
        }))
        return false;
    std::vector<AiMove> more = moves;
    for (const ServerCard* card : view.GameState.CardCatalog->GatherCardsInZone(view.Me.NetId, GameZoneName::Hand)) {
        if (CostOf(*card) == mana + 1 && !card->HasSubtype(CardSubtype::Spell) && !card->HasSubtype(CardSubtype::Item))
            more.push_back({.Worth = view.Worth(*card), .Cost = mana + 1});
    }
    return MakePlan(view, more, mana + 1).Worth > worthWithout + UseOfRing;
}

}  // namespace

std::optional<AiTarget> FindBestTarget(const AiView& view, ServerCard& source, const FullAiWeight& weight,
                                       const AiTargetRules& rules,
                                       const google::protobuf::RepeatedField<int32_t>& cardUids,
                                       const google::protobuf::RepeatedField<int>& lanes) {
    std::optional<AiTarget> best;
    auto consider = [&](const AiTarget& target) {
        if (!best || target.Worth > best->Worth)
            best = target;
    };
    for (int32_t uid : cardUids) {
        ServerCard* card = view.Find(uid);
        if (card && view.IsAllowed(rules, *card))
            consider({.CardUid = uid, .Worth = WeighCard(view, weight, source, *card)});
    }
    for (int lane : lanes) {
        const auto target = static_cast<CcgRpc::BoardLaneTarget>(lane);
        consider({.Lane = target, .Worth = WeighLane(view, weight, source, target)});
    }
    return best;
}

std::optional<AiMove> FindBestUse(const AiView& view, const CcgRpc::CardCommandState& command) {
    ServerCard* card = view.Find(command.card_net_uid());
    if (!card || !card->GetCard())
        return {};
    if (CardCommandStateUtilities::LogicalAnd(&command, CardCommand::ActiveAbility))
        return FindBestAbility(view, *card, command);
    const bool isPlay = CardCommandStateUtilities::LogicalAnd(&command, CardCommand::AiMainPhasePlay) != 0;
    return isPlay ? FindBestPlay(view, *card, command) : std::nullopt;
}

std::optional<AiMove> FindNext(const AiView& view) {
    std::vector<AiMove> moves;
    for (const CcgRpc::CardCommandState& command : view.Commands.valid_commands()) {
        if (std::optional<AiMove> move = FindBestUse(view, command))
            moves.push_back(std::move(*move));
    }
    const int32_t mana = view.Me.QueryAttribute(AttributeType::Mana).Value;
    const Plan plan = MakePlan(view, moves, mana);
    if (IsRingWorthIt(view, moves, mana, plan.Worth)) {
        AiMove ring;
        ring.Decision.set_type(CcgRpc::USE_RING);
        return ring;
    }
    auto goesFirst = [](const AiMove* a, const AiMove* b) {
        return a->Order != b->Order ? a->Order < b->Order : a->Worth > b->Worth;
    };
    const auto first = std::ranges::min_element(plan.Moves, goesFirst);
    return first == plan.Moves.end() ? std::nullopt : std::optional(**first);
}

}  // namespace MovePlanner
