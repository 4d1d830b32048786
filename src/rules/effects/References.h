#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"
#include "rules/state/CustomDisplayCard.h"

struct Card;

// The card that a reference means; none when there is none. Excluded cards are never drawn at random.
const Card* EvaluateReference(const EditorCardReference& reference, const ActionArguments& arguments,
                              const std::vector<CustomDisplayCard>* customCards,
                              const std::vector<int32_t>& excludeCardIds = {});
// None unless one is configured: the id of none would find a card that is still being written.
const Card* FindFailureCard(const FailureCard& failureCard);
// The card of the match that a reference means. None when it means a card of the content.
ServerCard* GetReferenceServerCard(const EditorCardReference& reference, const ActionArguments& arguments,
                                   const std::vector<CustomDisplayCard>* customCards);
// The card whose effect has given `card` the text with this action. None for a text of its own.
ServerCard* FindGiver(const ServerCard& card, const ICardAction& action, const ServerCardCatalog& catalog);
// None, without a draw, when no card fits.
const Card* GetRandomCardFromSelectorPool(const std::vector<Ptr<ICollectionConditionalExpression>>& selectors,
                                          const ActionArguments& arguments,
                                          const std::vector<int32_t>& excludeCardIds = {});
