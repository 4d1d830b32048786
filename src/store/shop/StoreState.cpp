#include "store/shop/StoreState.h"

DESCRIBE(StoreState) {}
