#include "store/packs/PackOpenState.h"

DESCRIBE(PackOpenState) {}
