/*
 * Filters cards and players by lists of selectors, all of which must pass, and then sorts and
 * trims the lists of cards. For cards in a match, SelectFromMatch first narrows the candidates by
 * role or zone and then applies the whole selector list. Cards of the content take a path of their
 * own, through every set of the configuration. SortList comes after a selection: it orders, drops
 * namesakes and cuts to length, in that order. Its random steps all use the generator passed in.
 */
#include "rules/effects/Selectors.h"

#include <algorithm>
#include <unordered_set>

#include "config/GameManager.h"
#include "config/match/ListShuffle.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/conditions/CardRelationTests.h"
#include "rules/effects/conditions/CardStateTests.h"
#include "rules/effects/conditions/CollectionTests.h"
#include "rules/state/ServerCardCatalog.h"

// Finds the first selector of exactly this class, or null. A derived class doesn't match, since
// the addresses of the class records are compared, and that exact match is what makes the
// static_cast valid.
template <class Test>
static const Test* FindTest(const CardSelectorList& selectors) {
    for (const Ptr<ICardConditionalExpression>& selector : selectors) {
        if (&selector->GetClass() == &Test::StaticClass())
            return static_cast<const Test*>(selector.Get());
    }
    return nullptr;
}

CardList CardConditionals::EvaluateSelectorsOnServerCardList(const CardSelectorList& selectors, CardSpan inputList,
                                                             const CardConditionalArguments& cardArguments,
                                                             const PlayerConditionalArguments& playerArguments,
                                                             const TriggerConditionalArguments& triggerArguments) {
    // Most cards of a long match are out of the game, and a test of the zone is the quickest to tell.
    const ICardConditionalExpression* zoneTest = FindTest<Zone>(selectors);
    auto passes = [&](const ICardConditionalExpression& selector, ServerCard* card) {
        return selector.Evaluate(card, cardArguments, playerArguments, triggerArguments);
    };
    CardList selected;
    for (ServerCard* card : inputList) {
        if (zoneTest && !passes(*zoneTest, card))
            continue;
        // The zone test has already passed, so it is skipped by its address. A second zone test in
        // the list is another object and still runs. With no selectors at all, every card passes.
        bool all = std::ranges::all_of(selectors, [&](const Ptr<ICardConditionalExpression>& selector) {
            return selector.Get() == zoneTest || passes(*selector, card);
        });
        if (all)
            selected.push_back(card);
    }
    return selected;
}

CardList CardConditionals::EvaluateSelectorsOnServerCardList(const CardSelectorList& selectors, CardSpan inputList,
                                                             const ActionArguments& arguments) {
    return EvaluateSelectorsOnServerCardList(selectors, inputList, arguments.CardArguments, arguments.PlayerArguments,
                                             arguments.TriggerArguments);
}

CardList CardConditionals::SelectFromMatch(const CardSelectorList& selectors,
                                           const CardConditionalArguments& cardArguments,
                                           const PlayerConditionalArguments& playerArguments,
                                           const TriggerConditionalArguments& triggerArguments) {
    // The catalog is required here: unlike in other functions, there is no test for null.
    const ServerCardCatalog& catalog = *cardArguments.CardCatalog;
    const auto* role = FindTest<CardRoleType>(selectors);
    const auto* zone = FindTest<Zone>(selectors);
    CardList candidates;
    // Only a positive test can narrow the candidates. A role names at most one card, so it goes
    // before the zone, and a role without a card leaves the result empty. For a negated test the
    // search falls through to a wider list.
    if (role && role->Check == IsOrNot::Is) {
        if (ServerCard* card = cardArguments.GetEventRoleCard(role->Role))
            candidates = {card};
    } else if (zone && zone->Check == IsInOrNot::IsIn) {
        candidates = catalog.GatherCardsInZones(zone->ZoneTypeMask);
    } else {
        candidates = catalog.GatherCardList();
    }
    // The narrowing is only a shortcut. All selectors run again on the candidates, so a card found
    // by its role must still pass a zone test.
    return EvaluateSelectorsOnServerCardList(selectors, candidates, cardArguments, playerArguments, triggerArguments);
}

std::vector<PlayerState*> PlayerConditionals::SelectFromMatch(
    const std::vector<Ptr<IPlayerConditionalExpression>>& selectors, const ActionArguments& arguments) {
    // Evaluate asks for a log, but nothing reads this one, so whatever the tests put there is
    // dropped on return.
    PlayerConditionalLog silent;
    std::vector<PlayerState*> selected;
    std::ranges::copy_if(arguments.TriggerGameState.Players, std::back_inserter(selected), [&](PlayerState* player) {
        return std::ranges::all_of(selectors, [&](const Ptr<IPlayerConditionalExpression>& selector) {
            return selector->Evaluate(player, arguments.PlayerArguments, arguments.CardArguments,
                                      arguments.TriggerArguments, silent);
        });
    });
    return selected;
}

ServerCard* CardConditionals::FindFirstSelected(const CardSelectorList& selectors, CardSpan inputList,
                                                const ActionArguments& arguments) {
    // Tests one card at a time, so the search ends at the first that passes. The loop variable is
    // a reference, so OneCard receives the list's own element and not a copy.
    for (ServerCard* const& card : inputList) {
        if (!EvaluateSelectorsOnServerCardList(selectors, OneCard(card), arguments).empty())
            return card;
    }
    return nullptr;
}

// True for selectors that test for a family of cards which chance never draws otherwise.
static bool WantsIneligibleCards(const CollectionSelectorList& selectors) {
    // Both bounds are markers and are themselves left out. A selector of another class makes the
    // cast null and doesn't count.
    return std::ranges::any_of(selectors, [](const Ptr<ICollectionConditionalExpression>& selector) {
        auto subtype = dynamic_cast<const CollectionConditionals::Subtype*>(selector.Get());
        return subtype && subtype->SubtypeName > CardSubtype::Pool_Ineligible_Exception_Start &&
               subtype->SubtypeName < CardSubtype::Pool_Ineligible_Exception_End;
    });
}

std::vector<const Card*> CollectionConditionals::EvaluateSelectorsOnCollection(
    const CollectionSelectorList& selectors, const CardConditionalArguments& cardArguments,
    const PlayerConditionalArguments& playerArguments, const TriggerConditionalArguments& triggerArguments) {
    std::vector<const Card*> selected;
    const Ptr<GameConfiguration>& content = GameManager::Instance().Config;
    if (!content)
        return selected;
    bool wantsIneligible = WantsIneligibleCards(selectors);
    for (const Ptr<CardSet>& set : content->CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            bool all = std::ranges::all_of(selectors, [&](const Ptr<ICollectionConditionalExpression>& selector) {
                return selector->Evaluate(card.Get(), cardArguments, playerArguments, triggerArguments);
            });
            // The two flags must be equal, so a result never mixes the families: an ordinary query
            // gets only eligible cards, and one that asks for an ineligible subtype gets only
            // ineligible ones.
            if (all && card->IneligibleForRandomQuery() == wantsIneligible)
                selected.push_back(card.Get());
        }
    }
    return selected;
}

// The first number that differs decides. Ends with the instance id, so that no two cards are equal and every machine
// sorts alike.
using SortKey = std::array<int32_t, 5>;

// Unused places at the end of a key are zero. By attribute, a card with value 3 and id 12 gets 3,
// 12, 0, 0, 0, so the id breaks a tie between equal values.
static SortKey FindSortKey(const ServerCard& card, const CardListSort& sortRules, const ServerCardCatalog* catalog) {
    int32_t id = card.InstanceId.Id;
    if (sortRules.Method == CardListSort::SortMethod::ByInstanceId)
        return {id};
    if (sortRules.Method == CardListSort::SortMethod::ByAttribute)
        return {card.QueryAttribute(sortRules.SortAttribute).Value, id};
    // Without a catalog every card gets the same index here, and the id decides between cards of
    // one zone, lane and owner.
    int32_t cardIndex = catalog ? catalog->FindCardPosition(card).CardIndex : ServerCard::InvalidPositionIndex;
    return {static_cast<int32_t>(card.CurrentGameZoneName), card.CurrentLaneIndex, card.OwnerNetId.Id, cardIndex, id};
}

static void SortByKey(CardList& list, const CardListSort& sortRules, const ServerCardCatalog* catalog) {
    // Keys are worked out once for each card, as the sort compares a card many times and a key may
    // need a lookup in the catalog.
    std::vector<std::pair<SortKey, ServerCard*>> keyed;
    for (ServerCard* card : list)
        keyed.emplace_back(FindSortKey(*card, sortRules, catalog), card);
    auto goesFirst = [&](const SortKey& lhs, const SortKey& rhs) {
        const auto [left, right] = std::ranges::mismatch(lhs, rhs);
        // Equal keys have no differing number, so left is the end and must not be read. Sorting
        // also requires that neither of two equal keys goes first.
        return left != lhs.end() && sortRules.GetCompareValue(*left, *right) < 0;
    };
    // Compares only the keys. The pointers would differ from one machine to the next.
    std::ranges::sort(keyed, goesFirst, &std::pair<SortKey, ServerCard*>::first);
    std::ranges::transform(keyed, list.begin(), &std::pair<SortKey, ServerCard*>::second);
}

// The first card of each name stays.
static void DropNamesakes(CardList& list) {
    std::unordered_set<std::string> names;
    std::erase_if(list, [&](const ServerCard* card) {
        Ptr<Card> definition = GameManager::Instance().GetCard(card->CardId);
        // The insert fails for a name already seen, and that card goes. Cards with different ids
        // but one name count as namesakes, while a card without a definition stays.
        return definition && !names.insert(definition->Name).second;
    });
}

void SortList(CardList& list, const CardListSort& sortRules, const CardConditionalArguments& cardArguments,
              const PlayerConditionalArguments& playerArguments, const TriggerConditionalArguments& triggerArguments,
              RandomIntegerGenerator& generator) {
    using Method = CardListSort::SortMethod;
    if (sortRules.Method == Method::Random)
        ListShuffle::Shuffle(list, generator);
    else if (sortRules.Method >= Method::ByInstanceId && sortRules.Method < Method::Random)
        SortByKey(list, sortRules, cardArguments.CardCatalog);
    // Runs after the sort, so the order decides which namesake survives, and before the cut, so
    // the number to return counts only what is left.
    if (sortRules.RequireUniqueNames)
        DropNamesakes(list);

    auto size = static_cast<int32_t>(list.size());
    const ActionValueData& numToReturn = sortRules.NumToReturn;
    int32_t keep = EvaluateValue(numToReturn, cardArguments, playerArguments, triggerArguments, generator);
    // A constant of 0 keeps all, and a negative one leaves out as many.
    if (keep <= 0 && numToReturn.ValueMethod == ActionValueMethod::Constant)
        keep += size;
    // With 5 cards, a constant 0 becomes 5, -2 becomes 3, and -7 becomes -2 and is clamped to 0. A
    // value found by another method isn't shifted, so its 0 empties the list. A number above the
    // size keeps all, since growing the list would add null cards.
    list.resize(static_cast<size_t>(std::clamp(keep, 0, size)));
}

void SortList(CardList& list, const CardListSort& sortRules, const ActionArguments& arguments) {
    SortList(list, sortRules, arguments.CardArguments, arguments.PlayerArguments, arguments.TriggerArguments,
             *arguments.TriggerGameState.RandomGenerator);
}
