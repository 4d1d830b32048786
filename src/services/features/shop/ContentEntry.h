#pragma once

#include <cstdint>
#include <string>

#include "base/Fields.h"
#include "config/modes/Goods.h"

// One line of what an offer or a reward contains.
struct ContentEntry {
    DESCRIBED(ContentEntry)

    ContentEntryType ContentType = ContentEntryType::EventTicket;
    ContentEntryModifier ContentTypeModifier = ContentEntryModifier::Regular;
    // Of a card.
    int32_t CardTypeHash = 0;
    // Of a cosmetic.
    std::string GenericInventoryCategory = {};
    std::string GenericInventoryItemKey = {};
    int32_t Count = 0;
};
