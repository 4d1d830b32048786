#include "services/features/progress/RewardRecords.h"

DESCRIBE(RewardPassDescription) {
    FIELDS(rewardPassIndex, claimed, xp, gold, gems, tickets, bundleKey, bundleCount, rarity, rewardContainerType);
}

DESCRIBE(RewardDescription) {
    FIELDS(rewardId, source, rewardPasses);
}
