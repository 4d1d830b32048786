#pragma once

#include <cstdint>
#include <string>

#include "base/Fields.h"

// One line of what an offer or a reward contains.
struct ContentEntry {
    DESCRIBED(ContentEntry)

    int32_t ContentType = 0;
    int32_t ContentTypeModifier = 0;
    int32_t CardTypeHash = 0;
    std::string GenericInventoryCategory;
    std::string GenericInventoryItemKey;
    int32_t Count = 0;
};
