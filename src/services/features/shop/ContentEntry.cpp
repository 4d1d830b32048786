#include "services/features/shop/ContentEntry.h"

DESCRIBE(ContentEntry) {
    FIELDS(ContentType, ContentTypeModifier, CardTypeHash, GenericInventoryCategory, GenericInventoryItemKey, Count);
}
