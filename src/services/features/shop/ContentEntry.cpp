#include "services/features/shop/ContentEntry.h"

DESCRIBE(ContentEntry) {
    FIELD(ContentType);
    FIELD(ContentTypeModifier);
    FIELD(CardTypeHash);
    FIELD(GenericInventoryCategory);
    FIELD(GenericInventoryItemKey);
    FIELD(Count);
}
