/*
 * Works out what a player may point at when playing a card: other cards, lanes, or creatures that
 * could bear an item. `AreTargetRequirementsMet` fills a `PlayTargets` and tells whether the play
 * can go ahead. It finds the play ability, hands its selectors to the two spell gatherers, and for
 * an item also collects the player's creatures and the free mobilize lanes. The spell gatherers
 * list candidates and leave the verdict on each one to `CardCommandUtilities`.
 * `TestBetrayRequirements` stands apart: it checks the prerequisites of a play and gathers
 * nothing.
 */
#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using LaneTargets = std::vector<CcgRpc::BoardLaneTarget>;

// Where cards lie that a player can point at. Looking through the whole match would take longer with every death.
static CardList GatherCardsWithinSight(const ServerCardCatalog& catalog, PlayerSpan players) {
    // A card in a zone that is not listed here can't become a spell target, whatever the selectors
    // say.
    static constexpr GameZoneName Zones[] = {
        GameZoneName::CreatureBoard, GameZoneName::AvatarBoard, GameZoneName::SupportBoard, GameZoneName::ItemBoard,
        GameZoneName::Hand,          GameZoneName::View,        GameZoneName::Cemetery};
    CardList cards;
    for (const PlayerState* player : players) {
        for (GameZoneName zone : Zones)
            std::ranges::copy(catalog.GatherCardsInZone(player->NetId, zone), std::back_inserter(cards));
    }
    // Sorting by instance id makes the result independent of the order in which players and zones
    // were visited, as long as the ids differ.
    std::ranges::sort(cards, {}, [](const ServerCard* card) { return card->InstanceId.Id; });
    return cards;
}

// Tells whether some selector asks for a card or, with `forCards` false, for anything else. An
// empty list gives false both ways, so an ability without selectors gathers neither cards nor
// lanes.
static bool AnyOf(const std::vector<DecisionConditionalExpression>& selectors, bool forCards) {
    return std::ranges::any_of(selectors, [&](const DecisionConditionalExpression& selector) {
        return (selector.DecisionType == DecisionType::Card) == forCards;
    });
}

CardList ServerCardCatalog::GatherSpellCardTargets(ServerCard& card, PlayTargetingType targetingType,
                                                   const std::vector<Ptr<Effect>>& effects,
                                                   const std::vector<DecisionConditionalExpression>& targetSelectors,
                                                   PlayerSpan players, bool isDamageOnly, bool useItemOwnerAsSource) {
    // Selectors that are all about lanes end here too, which spares the walk through the zones.
    if (targetingType == PlayTargetingType::NoTarget || !AnyOf(targetSelectors, true))
        return {};
    // With `useItemOwnerAsSource` the bearer takes the item's place as the source of the effects.
    // An item that nobody bears remains its own source.
    ServerCard* bearer = useItemOwnerAsSource ? FindItemBearer(card) : nullptr;
    ServerCard& source = bearer ? *bearer : card;
    CardList targets = GatherCardsWithinSight(*this, players);
    std::erase_if(targets, [&](ServerCard* target) {
        return !CardCommandUtilities::IsValidSpellTarget(source, effects, targetSelectors, target, *this, players,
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
    // The protocol's lane names are walked as numbers, so a name added between these two would be
    // tried as well, and one outside them would not.
    for (int32_t target = CcgRpc::MY_LEFT_LANE; target <= CcgRpc::OTHER_RIGHT_LANE; target++) {
        const auto named = static_cast<CcgRpc::BoardLaneTarget>(target);
        // The test needs the lane itself, while the answer keeps the protocol's name for it. A
        // name that leads to no valid lane is dropped before the test.
        const LaneIdentifier lane = CardCommandUtilities::FindTargetedLane(named, player, opponent);
        if (lane.IsValid() &&
            CardCommandUtilities::IsValidSpellTarget(card, targetSelectors, lane, *this, playerArguments))
            targets.push_back(named);
    }
    return targets;
}

// Offers those of the player's own lanes that hold none of their creatures, provided the card has
// Mobilize of at least 1. With two lanes and a creature in lane 0, the result is `MY_RIGHT_LANE`
// alone.
LaneTargets ServerCardCatalog::GatherMobilizeLaneTargets(const ServerCard& card, const PlayerState& player) {
    if (card.QueryAttribute(AttributeType::Mobilize).Value < 1)
        return {};
    LaneTargets targets;
    for (int32_t lane : {0, 1}) {
        auto isThere = [&](const ServerCard& creature) { return creature.CurrentLaneIndex == lane; };
        // The lane must exist before its emptiness means anything: with a lane count of 1, lane 1
        // holds no creature either, but is not offered.
        if (lane < FindLaneCount(GameZoneName::CreatureBoard, player.NetId) &&
            !GetFirstMatchingCard(isThere, player.NetId, GameZoneName::CreatureBoard))
            targets.push_back(lane == 0 ? CcgRpc::MY_LEFT_LANE : CcgRpc::MY_RIGHT_LANE);
    }
    return targets;
}

// The answer and the lists belong together, but the lists may hold entries even when the answer is
// false. `opponent` is a pointer and is passed on unchecked.
bool ServerCardCatalog::AreTargetRequirementsMet(const Card& cardDefinition, ServerCard& card, PlayerState& player,
                                                 PlayerState* opponent, PlayerSpan players, PlayTargets& targets) {
    // Clears what the caller left, because the paths below fill different parts of it.
    targets = {};
    auto targetingType = PlayTargetingType::NoTarget;
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, player);
    if (ability) {
        targetingType = ability->PlayTargetingType;
        targets.Cards = GatherSpellCardTargets(card, targetingType, ability->EffectGroup.Effects,
                                               ability->TargetSelectors, players, ability->IsDamageOnly);
    }
    // For anything but an item, cards and lanes count alike: one legal lane is enough when no card
    // qualifies. Without an ability the type is still `NoTarget` and both lists are empty.
    if (!cardDefinition.HasSubtype(CardSubtype::Item)) {
        if (ability)
            targets.Lanes = GatherSpellLaneTargets(card, targetingType, ability->TargetSelectors, player, opponent);
        return CardCommandUtilities::TargetRequirementsMet(targetingType,
                                                           !targets.Cards.empty() || !targets.Lanes.empty());
    }
    targets.Equip = GatherCardsInZone([](const ServerCard& bearer) { return bearer.HasSubtype(CardSubtype::Creature); },
                                      player.NetId, GameZoneName::CreatureBoard);
    targets.Lanes = GatherMobilizeLaneTargets(card, player);
    // A creature to equip or a lane to mobilize into is enough, even if the ability finds no
    // target.
    if (!targets.Equip.empty() || !targets.Lanes.empty())
        return true;
    // With neither bearer nor lane, an item can still be played for its ability. An item without
    // one fails here.
    return ability && CardCommandUtilities::TargetRequirementsMet(targetingType, !targets.Cards.empty());
}

// A card without a definition fails before the definition is dereferenced. The span of players
// takes no part in the result.
bool ServerCardCatalog::TestBetrayRequirements(ServerCard& card, PlayerState& player, PlayerState* opponent,
                                               PlayerSpan) {
    const Card* definition = card.GetCard();
    BoardLaneMask anyLane;
    return definition &&
           CardCommandUtilities::PlayCardPrerequisitesMet(
               card, *definition, anyLane, CardCommandUtilities::MakeActor(*this, player, opponent), true);
}
