/*
 * Gives the abstract provider component its description, which names no members.
 */
#include "services/features/collection/ClientCardDataLookupProvider.h"

DESCRIBE(ClientCardDataLookupProvider) {}
