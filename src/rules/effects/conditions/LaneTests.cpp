/*
 * Decides whether a lane meets a condition on its cards, type, owner or free room, and whether a
 * card stands in a lane of a given type. The counting tests first gather the cards of the lane,
 * then narrow them with selectors and compare the number that is left. Other tests ask the catalog
 * or the arguments directly. A missing card or player is settled before it is read, and the result
 * in that case differs from test to test.
 */
#include "rules/effects/conditions/LaneTests.h"

#include <algorithm>

#include "rules/effects/Selectors.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace LaneConditionals {

DESCRIBE(CardCountInLane, Is, Value, CardSelectors);
DESCRIBE(CityGatesCheck, CardRole);
DESCRIBE(FullLane, Check, IgnoreDuringBetrayPrep);
DESCRIBE(LaneIndex, Lane);
DESCRIBE(LaneOwner, OwnedBy, PlayerRole);
DESCRIBE(LaneTypeCount, LaneTypes, Is, Value);
DESCRIBE(RelativeCardCountInLane, FirstSelectors, Is, SecondSelectors);

// The cards of both players, whoever owns the lane.
static CardList GatherCardsInLane(const LaneIdentifier& lane, const ServerCardCatalog& catalog) {
    // A lane index alone does not say which board is meant, so the zone name narrows the search
    // too.
    auto isInLane = [&](const ServerCard& card) { return card.CurrentLaneIndex == lane.LaneIndex; };
    return catalog.GatherCardsInZone(isInLane, lane.ZoneName);
}

static int32_t CountCards(const CardSelectorList& selectors, const CardList& cards,
                          const CardConditionalArguments& cardArguments,
                          const PlayerConditionalArguments& playerArguments) {
    // No event has happened to a lane, and no lane acts: 0 is the type `None`.
    constexpr TriggerConditionalArguments Nothing{.ActingLaneIndex = 0, .ActingLaneType = 0};
    // Selectors judge cards by the card and player arguments of the caller. The trigger arguments
    // are neutral, so a selector that depends on an event finds none here.
    CardList selected =
        CardConditionals::EvaluateSelectorsOnServerCardList(selectors, cards, cardArguments, playerArguments, Nothing);
    return static_cast<int32_t>(selected.size());
}

bool CardCountInLane::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                               const CardConditionalArguments& cardArguments,
                               const PlayerConditionalArguments& playerArguments) const {
    CardList cards = GatherCardsInLane(lhs, *arguments.CardCatalog);
    // If 2 of 5 cards in the lane pass the selectors, 2 is what gets compared with Value.
    return Compare(CountCards(CardSelectors, cards, cardArguments, playerArguments), Is, Value);
}

bool CityGatesCheck::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                              const CardConditionalArguments& cardArguments, const PlayerConditionalArguments&) const {
    const ServerCard* card = cardArguments.GetEventRoleCard(CardRole);
    // Without a card there is nothing to check against, and the result is true, unlike in
    // CardInLane.
    return !card || StaticEvaluate(*card, *arguments.CardCatalog, lhs.LaneIndex);
}

bool CityGatesCheck::StaticEvaluate(const ServerCard& card, const ServerCardCatalog& cardCatalog, int32_t toLaneIndex) {
    auto isEnemyGateElsewhere = [&](const ServerCard& other) {
        // A gate counts if its owner is not the card's owner and it stands outside the destination
        // lane. For a move to lane 1, an enemy gate in lane 0 gives true, while one in lane 1
        // alone gives false.
        return other.OwnerNetId != card.OwnerNetId && other.CurrentLaneIndex != toLaneIndex &&
               other.HasSubtype(CardSubtype::City_Gates);
    };
    return !cardCatalog.GatherCardsInZone(isEnemyGateElsewhere, GameZoneName::CreatureBoard).empty();
}

bool FullLane::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                        const CardConditionalArguments& cardArguments, const PlayerConditionalArguments&) const {
    const ServerCard* self = cardArguments.SelfCard;
    // While the acting card prepares its betrayal, the exception passes at once, whichever form
    // Check asks for. The acting card may be missing, so it is checked before it is read.
    return (IgnoreDuringBetrayPrep && self && self->IsPreparingBetray) ||
           Answers(Check, arguments.CardCatalog->IsLaneFull(lhs.ZoneName, lhs.LaneIndex, lhs.ZonePlayer));
}

bool LaneIndex::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments&, const CardConditionalArguments&,
                         const PlayerConditionalArguments&) const {
    // The enumerators of the setting have to keep the same numbers as the lane indexes.
    return lhs.LaneIndex == static_cast<int32_t>(Lane);
}

bool LaneOwner::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments&, const CardConditionalArguments&,
                         const PlayerConditionalArguments& playerArguments) const {
    const PlayerState* player = playerArguments.GetEventRolePlayerState(PlayerRole);
    return player && Answers(OwnedBy, lhs.ZonePlayer != player->NetId);
}

bool LaneTypeCount::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                             const CardConditionalArguments&, const PlayerConditionalArguments&) const {
    // Lane types are looked up for the creature board, so a lane of another zone fails before any
    // count is made, even where a count of 0 would satisfy the comparison.
    if (lhs.ZoneName != GameZoneName::CreatureBoard)
        return false;
    const ServerCardCatalog& catalog = *arguments.CardCatalog;
    CardLaneType type = catalog.QueryCreatureBoardLaneType(lhs.ZonePlayer, lhs.LaneIndex);
    CardLaneType extraType = catalog.QueryCreatureBoardExtraLaneType(lhs.ZonePlayer, lhs.LaneIndex);
    // Counts the wanted types that the lane has, as its main or its extra type. A lane with both
    // of two listed types gives 2, and a type listed twice counts twice.
    auto count =
        std::ranges::count_if(LaneTypes, [&](CardLaneType wanted) { return wanted == type || wanted == extraType; });
    return Compare(static_cast<int32_t>(count), Is, Value);
}

bool RelativeCardCountInLane::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                                       const CardConditionalArguments& cardArguments,
                                       const PlayerConditionalArguments& playerArguments) const {
    // Gathered once, so both counts start from the same cards. A card that passes both sets of
    // selectors counts on both sides.
    CardList cards = GatherCardsInLane(lhs, *arguments.CardCatalog);
    return Compare(CountCards(FirstSelectors, cards, cardArguments, playerArguments), Is,
                   CountCards(SecondSelectors, cards, cardArguments, playerArguments));
}

}  // namespace LaneConditionals

namespace LaneCardConditionals {

DESCRIBE(CardInLane, Condition, CardRole, UseBoardLaneIndex, UseSummonLaneIndex, IsSameLane);

bool CardInLane::Evaluate(CardLaneType lhs, int32_t lhsLaneIndex, const CardConditionalArguments& arguments) const {
    const ServerCard* card = arguments.GetEventRoleCard(CardRole);
    // A missing card gives false for either form of Condition.
    if (!card)
        return false;
    // With neither flag set, the card's own record of its current lane decides: type and index
    // both have to match, and IsSameLane is not read.
    if (!UseBoardLaneIndex && !UseSummonLaneIndex)
        return Answers(Condition, (card->CurrentLaneType == lhs || card->CurrentExtraLaneType == lhs) &&
                                      card->CurrentLaneIndex == lhsLaneIndex);
    const ServerCardCatalog& catalog = *arguments.CardCatalog;
    // If both flags are set, the summon lane wins.
    const int32_t lane = UseSummonLaneIndex ? card->SummonLaneIndex : card->BoardLaneIndex;
    // The type is looked up as the lane is now, on the side of the card's owner, and the extra
    // type counts as much as the main one.
    const bool isOfType = catalog.QueryCreatureBoardLaneType(card->OwnerNetId, lane) == lhs ||
                          catalog.QueryCreatureBoardExtraLaneType(card->OwnerNetId, lane) == lhs;
    // Another lane of the right type is enough just for the board lane with IsSameLane off. For a
    // card on board lane 1 and an asked index of 0, that case holds if the type fits; with
    // IsSameLane on, or with the summon lane, the indexes must agree.
    const bool isAnyLane = !UseSummonLaneIndex && !IsSameLane;
    return Answers(Condition, isOfType && (isAnyLane || lane == lhsLaneIndex));
}

}  // namespace LaneCardConditionals
