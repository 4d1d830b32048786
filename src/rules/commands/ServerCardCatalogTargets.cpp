#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/effects/conditions/CardStateTests.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using LaneTargets = std::vector<CcgRpc::BoardLaneTarget>;

// Where the targets lie. Looking through the whole match would take longer with every death.
static GameZoneTypeMask FindTargetZones(const std::vector<DecisionConditionalExpression>& selectors) {
    using enum GameZoneType;
    constexpr int32_t WithinSight = static_cast<int32_t>(Board) | static_cast<int32_t>(Hand) |
                                    static_cast<int32_t>(View) | static_cast<int32_t>(Cemetery);
    int32_t named = 0;
    for (const DecisionConditionalExpression& selector : selectors) {
        if (selector.DecisionType != DecisionType::Card)
            continue;
        const CardConditionals::Zone* zone = nullptr;
        for (const Ptr<ICardConditionalExpression>& test : selector.CardConditionalExpressions) {
            if (&test->GetClass() == &CardConditionals::Zone::StaticClass())
                zone = static_cast<const CardConditionals::Zone*>(test.Get());
        }
        const bool isNamed = zone && zone->Check == IsInOrNot::IsIn;
        named |= isNamed ? static_cast<int32_t>(zone->ZoneTypeMask.Bits) : WithinSight;
    }
    return {static_cast<GameZoneType>(named & WithinSight)};
}

static bool AnyOf(const std::vector<DecisionConditionalExpression>& selectors, bool forCards) {
    return std::ranges::any_of(selectors, [&](const DecisionConditionalExpression& selector) {
        return (selector.DecisionType == DecisionType::Card) == forCards;
    });
}

CardList ServerCardCatalog::GatherSpellCardTargets(ServerCard& card, PlayTargetingType targetingType,
                                                   const std::vector<Ptr<Effect>>& effects,
                                                   const std::vector<DecisionConditionalExpression>& targetSelectors,
                                                   PlayerSpan players, bool isDamageOnly) {
    if (targetingType == PlayTargetingType::NoTarget || !AnyOf(targetSelectors, true))
        return {};
    CardList targets = GatherCardsInZones(FindTargetZones(targetSelectors));
    std::erase_if(targets, [&](ServerCard* target) {
        return !CardCommandUtilities::IsValidSpellTarget(card, effects, targetSelectors, target, *this, players,
                                                         isDamageOnly);
    });
    return targets;
}

LaneTargets ServerCardCatalog::GatherSpellLaneTargets(ServerCard& card, PlayTargetingType targetingType,
                                                      const std::vector<DecisionConditionalExpression>& targetSelectors,
                                                      PlayerState& player, PlayerState* opponent) {
    if (targetingType == PlayTargetingType::NoTarget || !AnyOf(targetSelectors, false))
        return {};
    const PlayerConditionalArguments playerArguments = CardCommandUtilities::MakeActor(*this, player, opponent);
    LaneTargets targets;
    for (int32_t target = CcgRpc::MY_LEFT_LANE; target <= CcgRpc::OTHER_RIGHT_LANE; target++) {
        const auto named = static_cast<CcgRpc::BoardLaneTarget>(target);
        const LaneIdentifier lane = CardCommandUtilities::FindTargetedLane(named, &player, opponent);
        if (lane.IsValid() &&
            CardCommandUtilities::IsValidSpellTarget(card, targetSelectors, lane, *this, playerArguments))
            targets.push_back(named);
    }
    return targets;
}

LaneTargets ServerCardCatalog::GatherMobilizeLaneTargets(const ServerCard& card, const PlayerState& player) {
    if (!card.Has(AttributeType::Mobilize))
        return {};
    LaneTargets targets;
    for (int32_t lane : {0, 1}) {
        auto isThere = [&](const ServerCard& creature) { return creature.CurrentLaneIndex == lane; };
        if (lane < FindLaneCount(GameZoneName::CreatureBoard, player.NetId) &&
            !GetFirstMatchingCard(isThere, player.NetId, GameZoneName::CreatureBoard))
            targets.push_back(lane == 0 ? CcgRpc::MY_LEFT_LANE : CcgRpc::MY_RIGHT_LANE);
    }
    return targets;
}

bool ServerCardCatalog::AreTargetRequirementsMet(const Card& cardDefinition, ServerCard& card, PlayerState& player,
                                                 PlayerState* opponent, PlayerSpan players, PlayTargets& targets) {
    targets = {};
    auto targetingType = PlayTargetingType::NoTarget;
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, player);
    if (ability) {
        targetingType = ability->PlayTargetingType;
        targets.Cards = GatherSpellCardTargets(card, targetingType, ability->EffectGroup.Effects,
                                               ability->TargetSelectors, players, ability->IsDamageOnly);
    }
    if (!cardDefinition.HasSubtype(CardSubtype::Item)) {
        if (ability)
            targets.Lanes = GatherSpellLaneTargets(card, targetingType, ability->TargetSelectors, player, opponent);
        return CardCommandUtilities::TargetRequirementsMet(targetingType,
                                                           !targets.Cards.empty() || !targets.Lanes.empty());
    }
    targets.Equip = GatherCardsInZone([](const ServerCard& bearer) { return bearer.HasSubtype(CardSubtype::Creature); },
                                      player.NetId, GameZoneName::CreatureBoard);
    targets.Lanes = GatherMobilizeLaneTargets(card, player);
    if (!targets.Equip.empty() || !targets.Lanes.empty())
        return true;
    return ability && CardCommandUtilities::TargetRequirementsMet(targetingType, !targets.Cards.empty());
}

bool ServerCardCatalog::FindsTargetWithout(const ServerCard& sacrifice, ServerCard& action, const PlayerState& player,
                                           PlayerSpan players) {
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(action, player);
    if (!ability || ability->PlayTargetingType != PlayTargetingType::RequiredTarget ||
        AnyOf(ability->TargetSelectors, false))
        return true;
    const CardList targets = GatherSpellCardTargets(action, ability->PlayTargetingType, ability->EffectGroup.Effects,
                                                    ability->TargetSelectors, players, ability->IsDamageOnly);
    return std::ranges::any_of(targets, [&](const ServerCard* target) { return target != &sacrifice; });
}

bool ServerCardCatalog::TestBetrayRequirements(ServerCard& card, PlayerState& player, PlayerState* opponent,
                                               PlayerSpan) {
    const Card* definition = card.GetCard();
    BoardLaneMask anyLane;
    return definition &&
           CardCommandUtilities::PlayCardPrerequisitesMet(
               card, *definition, anyLane, CardCommandUtilities::MakeActor(*this, player, opponent), true);
}
