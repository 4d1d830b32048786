#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.h"
#include "config/modes/RewardKinds.h"

// What the backend grants a player, by whatever service.

// One part of a reward; the player claims each by itself.
struct RewardPassDescription {
    DESCRIBED(RewardPassDescription)

    int32_t rewardPassIndex = 0;
    bool claimed = false;
    int32_t xp = 0;
    int32_t gold = 0;
    int32_t gems = 0;
    int32_t tickets = 0;
    std::string bundleKey;
    int32_t bundleCount = 0;
    RewardRarity rarity = RewardRarity::Common;
    RewardContainerType rewardContainerType = RewardContainerType::None;
};

// What one granted part has brought.
struct AcceptRewardResult {
    DESCRIBED(AcceptRewardResult)

    struct ItemType {
        DESCRIBED(ItemType)

        std::string type;
        std::string description;
        int32_t typeId = 0;
        int32_t count = 0;
        bool isPremium = false;
    };

    int32_t bundleTypeHash = 0;
    int32_t bundleCount = 0;
    int32_t xp = 0;
    int32_t gold = 0;
    int32_t gems = 0;
    int32_t tickets = 0;
    std::vector<ItemType> items;
};

struct RewardDescription {
    DESCRIBED(RewardDescription)

    int64_t rewardId = 0;
    RewardSource source = RewardSource::Unknown;
    std::vector<RewardPassDescription> rewardPasses;
};
