/*
 * Lists the fields of ContentEntry for the DESCRIBE macro.
 */
#include "services/features/shop/ContentEntry.h"

DESCRIBE(ContentEntry, ContentType, ContentTypeModifier, CardTypeHash, GenericInventoryCategory,
         GenericInventoryItemKey, Count);
