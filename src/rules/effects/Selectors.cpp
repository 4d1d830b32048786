#include "rules/effects/Selectors.h"

#include "rules/NotBuilt.h"

namespace CardConditionals {

CardList EvaluateSelectorsOnServerCardList(const CardSelectorList& selectors, CardSpan inputList, const CardConditionalArguments& cardArguments, const PlayerConditionalArguments& playerArguments, const TriggerConditionalArguments& triggerArguments) {
    return NotBuilt<CardList>("CardConditionals.EvaluateSelectorsOnServerCardList");
}

CardList EvaluateSelectorsOnServerCardList(const CardSelectorList& selectors, CardSpan inputList, const ActionArguments& arguments) {
    return NotBuilt<CardList>("CardConditionals.EvaluateSelectorsOnServerCardList");
}

ServerCard* FindFirstSelected(const CardSelectorList& selectors, CardSpan inputList, const ActionArguments& arguments) {
    return NotBuilt<ServerCard*>("CardConditionals.FindFirstSelected");
}

}  // namespace CardConditionals

namespace CollectionConditionals {

std::vector<const Card*> EvaluateSelectorsOnCollection(const CollectionSelectorList& selectors, const CardConditionalArguments& cardArguments, const PlayerConditionalArguments& playerArguments, const TriggerConditionalArguments& triggerArguments) {
    return NotBuilt<std::vector<const Card*>>("CollectionConditionals.EvaluateSelectorsOnCollection");
}

}  // namespace CollectionConditionals

void SortList(CardList& list, const CardListSort& sortRules, const CardConditionalArguments& cardArguments, const PlayerConditionalArguments& playerArguments, const TriggerConditionalArguments& triggerArguments, RandomIntegerGenerator& generator) {
    NotBuilt("SortList");
}

void SortList(CardList& list, const CardListSort& sortRules, const ActionArguments& arguments) {
    NotBuilt("SortList");
}

const Card* EvaluateReference(const EditorCardReference& reference, const ActionArguments& arguments, const std::vector<CustomDisplayCard>* customCards, const std::vector<int32_t>& excludeCardIds) {
    return NotBuilt<const Card*>("EvaluateReference");
}

ServerCard* GetReferenceServerCard(const EditorCardReference& reference, const ActionArguments& arguments, const std::vector<CustomDisplayCard>* customCards) {
    return NotBuilt<ServerCard*>("GetReferenceServerCard");
}

const Card* GetRandomCardFromSelectorPool(const CollectionSelectorList& selectors, const ActionArguments& arguments, const std::vector<int32_t>& excludeCardIds) {
    return NotBuilt<const Card*>("GetRandomCardFromSelectorPool");
}

