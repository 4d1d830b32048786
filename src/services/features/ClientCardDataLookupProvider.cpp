/*
 * Describes a class without listing any fields for it.
 */
#include "services/features/ClientCardDataLookupProvider.h"

DESCRIBE(ClientCardDataLookupProvider) {}
