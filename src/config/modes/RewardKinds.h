#pragma once

#include <cstdint>

#include "base/Enum.h"

// What the backend tells of a reward.

ENUM(RewardSource, int32_t, Unknown, Game, LevelUp, Campaign, Quest, VersusArena, SoloArena, TwitchDrop, SeasonRollover,
     Refund, EventWins, EventRank);
ENUM(RewardRarity, int32_t, Common, Rare, Epic, Legendary);
// What the reward is wrapped in when the player gets to see it.
ENUM(RewardContainerType, int32_t, None, Bag, Book, UpgradeBook, StrengthBook, IntelligenceBook, WillpowerBook,
     AgilityBook, EnduranceBook, Box, Scroll, ZVQBook, BrennachBook, QuellinBook, EventEntry, StoryScroll);
