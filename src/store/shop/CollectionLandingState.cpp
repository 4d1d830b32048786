/*
 * Describes a state that moves on to MainMenu once enabled.
 */
#include "store/shop/CollectionLandingState.h"

DESCRIBE(CollectionLandingState) {}
