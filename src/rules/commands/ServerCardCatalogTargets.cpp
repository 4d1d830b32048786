/*
 * Finds the cards and lanes that a card may aim at, and judges whether they suffice. Each search
 * first narrows the field, cards by zone and lanes by side, and then puts what remains to
 * IsValidSpellTarget. GatherPlayTargets joins the results with an item's possible bearers, and
 * AreTargetRequirementsMet decides from that set whether the card can be played. The last two
 * methods answer the same kind of question for Betray.
 */
#include <algorithm>

#include "base/Lists.h"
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
    // Cards in other zones are not searched, even if a selector names their zone.
    constexpr int32_t WithinSight = static_cast<int32_t>(Board) | static_cast<int32_t>(Hand) |
                                    static_cast<int32_t>(View) | static_cast<int32_t>(Cemetery);
    int32_t named = 0;
    for (const DecisionConditionalExpression& selector : selectors) {
        if (selector.DecisionType != DecisionType::Card)
            continue;
        const CardConditionals::Zone* zone = nullptr;
        for (const Ptr<ICardConditionalExpression>& test : selector.CardConditionalExpressions) {
            // Compares the exact class, which is what makes the static_cast below valid.
            if (&test->GetClass() == &CardConditionals::Zone::StaticClass())
                zone = static_cast<const CardConditionals::Zone*>(test.Get());
        }
        // A selector without a zone test, or with one that excludes zones, may match in all four
        // zones and so adds them all. Selectors for Hand and for Cemetery give those two; a third
        // without a zone widens the search to all four. Too wide is harmless, since the targets
        // are tested one by one later.
        const bool isNamed = zone && zone->Check == IsInOrNot::IsIn;
        named |= isNamed ? static_cast<int32_t>(zone->ZoneTypeMask.Bits) : WithinSight;
    }
    return {static_cast<GameZoneType>(named & WithinSight)};
}

// Asks for a selector that picks cards, or with false for one that picks something else. Both
// questions give false for an empty list.
static bool AnyOf(const std::vector<DecisionConditionalExpression>& selectors, bool forCards) {
    return std::ranges::any_of(selectors, [&](const DecisionConditionalExpression& selector) {
        return (selector.DecisionType == DecisionType::Card) == forCards;
    });
}

CardList ServerCardCatalog::GatherSpellCardTargets(ServerCard& card, const TargetRules& rules, PlayerSpan players) {
    if (rules.Type == PlayTargetingType::NoTarget || !AnyOf(rules.Selectors, true))
        return {};
    const TriggerGameState match{.CardCatalog = this, .Players = players};
    PlayerState* owner = match.FindOwner(&card);
    CardList targets = GatherCardsInZones(FindTargetZones(rules.Selectors));
    // The arguments are made anew for each candidate because they include the target. They take
    // the view of the card's owner, looked up from the match.
    std::erase_if(targets, [&](ServerCard* target) {
        return !CardCommandUtilities::IsValidSpellTarget(
            card, rules, target, ServerEffectUtilities::MakePlayerArguments(match, &card, target, owner));
    });
    return targets;
}

LaneTargets ServerCardCatalog::GatherSpellLaneTargets(ServerCard& card, const TargetRules& rules, PlayerState& player,
                                                      PlayerSpan players) {
    if (rules.Type == PlayTargetingType::NoTarget || !AnyOf(rules.Selectors, false))
        return {};
    const PlayerConditionalArguments actor = CardCommandUtilities::MakeActor(*this, player, players);
    LaneTargets targets;
    // Counts through the enum, so the lanes between these two must keep consecutive values. The
    // names are relative to the player, and those that match no lane on the board are skipped.
    for (int32_t target = CcgRpc::MY_LEFT_LANE; target <= CcgRpc::OTHER_RIGHT_LANE; target++) {
        const auto named = static_cast<CcgRpc::BoardLaneTarget>(target);
        const LaneIdentifier lane = CardCommandUtilities::FindTargetedLane(named, &player, actor.OpponentPlayerState);
        if (lane.IsValid() && CardCommandUtilities::IsValidSpellTarget(card, rules, lane, actor))
            targets.push_back(named);
    }
    // Tells clients that both halves are hit, whichever is aimed at.
    if (Lists::Contains(rules.Selectors, DecisionType::LaneLeftOrRight, &DecisionConditionalExpression::DecisionType)) {
        // The half stays in the list beside the whole: MY_LEFT_LANE adds ALL_LEFT_LANES. The
        // player's own lanes alone are looked up for this.
        for (auto [half, whole] : {std::pair(CcgRpc::MY_LEFT_LANE, CcgRpc::ALL_LEFT_LANES),
                                   {CcgRpc::MY_RIGHT_LANE, CcgRpc::ALL_RIGHT_LANES}}) {
            if (Lists::Contains(targets, half))
                targets.push_back(whole);
        }
    }
    return targets;
}

LaneTargets ServerCardCatalog::GatherMobilizeLaneTargets(const ServerCard& card, const PlayerState& player) {
    if (!card.Has(AttributeType::Mobilize))
        return {};
    LaneTargets targets;
    // Offers the empty lanes of the player's creature board. With two lanes and a creature in lane
    // 0, the result is MY_RIGHT_LANE; on a board with one lane, lane 1 is passed over.
    for (int32_t lane : {0, 1}) {
        auto isThere = [&](const ServerCard& creature) { return creature.CurrentLaneIndex == lane; };
        if (lane < FindLaneCount(GameZoneName::CreatureBoard, player.NetId) &&
            !GetFirstMatchingCard(isThere, player.NetId, GameZoneName::CreatureBoard))
            targets.push_back(lane == 0 ? CcgRpc::MY_LEFT_LANE : CcgRpc::MY_RIGHT_LANE);
    }
    return targets;
}

ServerCardCatalog::PlayTargets ServerCardCatalog::GatherPlayTargets(ServerCard& card, PlayerState& player,
                                                                    PlayerSpan players) {
    PlayTargets targets;
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, player);
    if (ability)
        targets.Cards = GatherSpellCardTargets(card, TargetRules::Of(*ability), players);
    // For an item, Lanes means room for Mobilize and not targets of its text, which is why the two
    // cases are kept apart. GetCard must not be null here; FillPlayCardCommandState tests it
    // beforehand.
    if (card.GetCard()->HasSubtype(CardSubtype::Item)) {
        auto isBearer = [](const ServerCard& bearer) { return bearer.HasSubtype(CardSubtype::Creature); };
        targets.Equip = GatherCardsInZone(isBearer, player.NetId, GameZoneName::CreatureBoard);
        targets.Lanes = GatherMobilizeLaneTargets(card, player);
    } else if (ability) {
        targets.Lanes = GatherSpellLaneTargets(card, TargetRules::Of(*ability), player, players);
    }
    return targets;
}

bool ServerCardCatalog::AreTargetRequirementsMet(const ServerCard& card, const PlayCardAbility* ability,
                                                 const PlayTargets& targets) {
    const bool isItem = card.GetCard()->HasSubtype(CardSubtype::Item);
    // A bearer or a free lane is enough, whether or not the item's text finds a target. An item
    // with neither can still pass through its text below.
    if (isItem && (!targets.Equip.empty() || !targets.Lanes.empty()))
        return true;
    // A card without a text needs no target. An item does: without a creature to carry it, it has found nothing to do.
    if (!ability)
        return !isItem;
    return CardCommandUtilities::TargetRequirementsMet(ability->PlayTargetingType,
                                                       !targets.Cards.empty() || !targets.Lanes.empty());
}

bool ServerCardCatalog::FindsTargetWithout(const ServerCard& sacrifice, ServerCard& action, const PlayerState& player,
                                           PlayerSpan players) {
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(action, player);
    // The sacrifice matters only if a card must be aimed at. A selector for something other than
    // cards also settles it, since losing the creature takes no lane away.
    if (!ability || ability->PlayTargetingType != PlayTargetingType::RequiredTarget ||
        AnyOf(ability->TargetSelectors, false))
        return true;
    const CardList targets = GatherSpellCardTargets(action, TargetRules::Of(*ability), players);
    // If A is the only target, giving up A fails and giving up B passes. With targets A and C,
    // either may go.
    return std::ranges::any_of(targets, [&](const ServerCard* target) { return target != &sacrifice; });
}

// A card without a definition fails before its requirements are read. The card stands as both
// SelfCard and InciterCard in the test.
bool ServerCardCatalog::TestBetrayRequirements(ServerCard& card, PlayerState& player, PlayerSpan players) {
    return card.GetCard() &&
           CardCommandUtilities::PlayerRequirementsMet(card.GetCard()->BetrayRequirements->PlayerRequirements,
                                                       CardCommandUtilities::MakeActor(*this, player, players),
                                                       {.CardCatalog = this, .SelfCard = &card, .InciterCard = &card});
}
