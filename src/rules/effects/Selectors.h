#pragma once

#include "config/effects/EffectActions.h"
#include "config/match/RandomIntegerGenerator.h"
#include "rules/effects/ActionArguments.h"

struct Card;

using CardSelectorList = std::vector<Ptr<ICardConditionalExpression>>;
using CollectionSelectorList = std::vector<Ptr<ICollectionConditionalExpression>>;

namespace CardConditionals {

// The cards for which every selector holds, in their order. Selectors are no place for side effects: they may be tried
// in another order than written.
CardList EvaluateSelectorsOnServerCardList(const CardSelectorList& selectors, CardSpan inputList,
                                           const CardConditionalArguments& cardArguments,
                                           const PlayerConditionalArguments& playerArguments,
                                           const TriggerConditionalArguments& triggerArguments);
CardList EvaluateSelectorsOnServerCardList(const CardSelectorList& selectors, CardSpan inputList,
                                           const ActionArguments& arguments);
// Among all cards of the match, in order of creation. Looks only where the selectors let a card be, so this is quicker
// than to hand in every card.
CardList SelectFromMatch(const CardSelectorList& selectors, const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments,
                         const TriggerConditionalArguments& triggerArguments);
// None when no card passes.
ServerCard* FindFirstSelected(const CardSelectorList& selectors, CardSpan inputList, const ActionArguments& arguments);

}  // namespace CardConditionals

namespace PlayerConditionals {

// The players of the match for whom every selector holds.
std::vector<PlayerState*> SelectFromMatch(const std::vector<Ptr<IPlayerConditionalExpression>>& selectors,
                                          const ActionArguments& arguments);

}  // namespace PlayerConditionals

namespace CollectionConditionals {

// Selects among the cards that chance may draw. Some families of cards are kept out of these; selectors that test for
// such a family look at its cards only.
std::vector<const Card*> EvaluateSelectorsOnCollection(const CollectionSelectorList& selectors,
                                                       const CardConditionalArguments& cardArguments,
                                                       const PlayerConditionalArguments& playerArguments,
                                                       const TriggerConditionalArguments& triggerArguments);

}  // namespace CollectionConditionals

// Orders the cards, drops those of the same name if asked to, and keeps as many as the rules say.
void SortList(CardList& list, const CardListSort& sortRules, const CardConditionalArguments& cardArguments,
              const PlayerConditionalArguments& playerArguments, const TriggerConditionalArguments& triggerArguments,
              RandomIntegerGenerator& generator);
void SortList(CardList& list, const CardListSort& sortRules, const ActionArguments& arguments);

// One entry by chance. The list must not be empty.
template <class Entry>
const Entry& DrawOne(const std::vector<Entry>& list, RandomIntegerGenerator& generator) {
    return list[static_cast<size_t>(generator.GenerateInRange(0, static_cast<int32_t>(list.size()) - 1))];
}
