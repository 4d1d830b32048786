#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Enum.h"
#include "base/Fields.h"

// What the backend grants a player, by whatever service.

ENUM(RewardSource, int32_t, Unknown, Game, LevelUp, Campaign, Quest, VersusArena, SoloArena, TwitchDrop, SeasonRollover,
     Refund, EventWins, EventRank);
ENUM(RewardRarity, int32_t, Common, Rare, Epic, Legendary);
// What the reward is wrapped in when the player gets to see it.
ENUM(RewardContainerType, int32_t, None, Bag, Book, UpgradeBook, StrengthBook, IntelligenceBook, WillpowerBook,
     AgilityBook, EnduranceBook, Box, Scroll, ZVQBook, BrennachBook, QuellinBook, EventEntry, StoryScroll);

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

struct RewardDescription {
    DESCRIBED(RewardDescription)

    int64_t rewardId = 0;
    RewardSource source = RewardSource::Unknown;
    std::vector<RewardPassDescription> rewardPasses;
};
