#include "config/effects/HuntData.h"

DESCRIBE(HuntData) {
    FIELDS(Name, NumSuccesses, HuntRequirements);
}
