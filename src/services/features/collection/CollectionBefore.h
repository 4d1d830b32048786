#pragma once

#include <functional>
#include <vector>

#include "services/core/ResultCode.h"
#include "services/features/collection/Inventory.h"

// The collection as it was when the player opened something. When the answer is lost on its way, the collection itself
// tells what was inside:
//
//     HTTPUtils::Post(..., [before = CollectionBefore()](const Answer& answer) {
//         before.FindNewCards(answer.resultCode, [=](const CollectionBefore::NewCards& cards) { ... });
//
class CollectionBefore {
public:
    struct NewCard {
        int32_t TypeHash = 0;
        bool IsPremium = false;
    };
    // One for each copy.
    using NewCards = std::vector<NewCard>;

    CollectionBefore();

    // None at once when the backend has answered, be it with a refusal; none, too, while it cannot be reached.
    void FindNewCards(ResultCode code, std::function<void(const NewCards& cards)> callback) const;

private:
    NewCards Compare() const;

    ExpectedAnswer::Ticket _connection;
    Ptr<Inventory::InventoryDesc> _inventory;
};
