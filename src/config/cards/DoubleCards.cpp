/*
 * Resolves the references of a double card to the cards themselves, in the order of the
 * references.
 */
#include "config/cards/DoubleCards.h"

#include "config/GameManager.h"
#include "config/cards/Card.h"

std::vector<Ptr<Card>> DoubleCards::HalvesOf(const Card& card) {
    std::vector<Ptr<Card>> halves;
    if (card.DoubleCardReferences.empty() || !card.HasSubtype(CardSubtype::Double))
        return halves;
    for (const UniqueResourceReference& reference : card.DoubleCardReferences) {
        // A reference without a card is skipped, so the result can be shorter than the list of
        // references.
        if (Ptr<Card> half = GameManager::Instance().GetCard(reference.resourceId))
            halves.push_back(half);
    }
    return halves;
}
