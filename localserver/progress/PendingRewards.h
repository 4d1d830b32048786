#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// Rewards that wait until the player claims them.
namespace PendingRewards {

// As clients number them.
enum class Source {
    Unknown,
    Game,
    LevelUp,
    Campaign,
    Quest,
    VersusArena,
    SoloArena,
    TwitchDrop,
    SeasonRollover,
    Refund,
    EventWins,
    EventRank
};

// `content` is what a client gets for one part of a reward: "gold", "gems", "tickets", "xp", "bundleKey" with
// "bundleCount", "rarity", "rewardContainerType". A list of such makes a reward of several parts. The client is
// told.
void Add(LocalBackend& backend, const std::string& ouid, Source source, JsonValue content);
// The player only looks at these: the account has the content already, with what `Bundles::Deliver` has answered as the
// "items" of each part.
void AddDelivered(LocalBackend& backend, const std::string& ouid, JsonValue::List content);

}  // namespace PendingRewards

}  // namespace LocalServer
