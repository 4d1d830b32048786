#include "services/features/progress/RewardRecords.h"

DESCRIBE(RewardPassDescription) {
    FIELD(rewardPassIndex);
    FIELD(claimed);
    FIELD(xp);
    FIELD(gold);
    FIELD(gems);
    FIELD(tickets);
    FIELD(bundleKey);
    FIELD(bundleCount);
    FIELD(rarity);
    FIELD(rewardContainerType);
}

DESCRIBE(RewardDescription) {
    FIELD(rewardId);
    FIELD(source);
    FIELD(rewardPasses);
}
