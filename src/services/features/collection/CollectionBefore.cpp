/*
 * Works out which copies were gained by comparing the collection before a call with the one
 * fetched after its answer was lost. The constructor has to run before the call is sent;
 * FindNewCards then decides whether a comparison is needed and possible, and Compare does it.
 */
#include "services/features/collection/CollectionBefore.h"

#include <unordered_map>

#include "services/core/LostAnswer.h"
#include "services/core/ServicesManager.h"

CollectionBefore::CollectionBefore() : _connection(ServicesManager::Connection()) {
    if (const auto& inventory = ServicesManager::Instance()->Inventory)
        _inventory = inventory->InventoryDescription();
}

void CollectionBefore::FindNewCards(ResultCode code, std::function<void(const NewCards& cards)> callback) const {
    if (!HTTPUtils::IsAnswerLost(code) || !_connection || !_inventory)
        return callback({});
    // The callback takes a copy of this object, since the original may be gone by then.
    LostAnswer::AskAgain(*ServicesManager::Instance()->Inventory,
                         [before = *this, callback = std::move(callback)] { callback(before.Compare()); });
}

auto CollectionBefore::Compare() const -> NewCards {
    NewCards cards;
    // Another player may have signed on.
    if (!_connection)
        return cards;
    std::unordered_map<int32_t, const Inventory::CardType*> known;
    for (const auto& cardType : _inventory->cardTypes)
        known[cardType->TypeHash] = cardType.Get();
    for (const auto& [typeHash, cardType] : ServicesManager::Instance()->Inventory->CardTypeLookup()) {
        // A type that was not in the old inventory yields null here and counts from 0. With 1
        // regular copy before and 3 now, the loop makes two entries.
        const Inventory::CardType* before = known[typeHash];
        for (int32_t copy = before ? before->numRegular : 0; copy < cardType->numRegular; copy++)
            cards.push_back({typeHash, false});
        for (int32_t copy = before ? before->numPremium : 0; copy < cardType->numPremium; copy++)
            cards.push_back({typeHash, true});
    }
    return cards;
}
