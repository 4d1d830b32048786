#include "config/effects/HuntData.h"

DESCRIBE(HuntData) {
    FIELD(Name);
    FIELD(NumSuccesses);
    FIELD(HuntRequirements);
}
