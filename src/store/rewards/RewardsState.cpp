#include "store/rewards/RewardsState.h"

DESCRIBE(RewardsState) {}
