/*
 * Lists the described fields of rewards, their separately claimed parts, and what a claim has
 * brought; there is no logic here.
 */
#include "services/features/progress/RewardRecords.h"

DESCRIBE(RewardPassDescription, rewardPassIndex, claimed, xp, gold, gems, tickets, bundleKey, bundleCount, rarity,
         rewardContainerType);
DESCRIBE(RewardDescription, rewardId, source, rewardPasses);
DESCRIBE(AcceptRewardResult::ItemType, type, description, typeId, count, isPremium);
DESCRIBE(AcceptRewardResult, bundleTypeHash, bundleCount, xp, gold, gems, tickets, items);
