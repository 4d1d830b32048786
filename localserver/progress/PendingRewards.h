#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/modes/RewardKinds.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Rewards that wait until the player claims them, part by part.
namespace PendingRewards {

using Source = RewardSource;
using Container = RewardContainerType;

// One part of a reward. A higher `rarity` makes a better container.
RewardPart Money(Currency currency, int64_t amount, Container container = Container::Bag);
RewardPart Goods(std::string_view bundleKey, Container container, int64_t count = 1);

// The client is told.
void Add(LocalBackend& backend, const std::string& ouid, Source source, std::vector<RewardPart> parts);
// The player only looks at these: the account has them already, with what `Bundles::Deliver` has answered as `items`.
void AddDelivered(LocalBackend& backend, const std::string& ouid, std::vector<RewardPart> parts);

}  // namespace PendingRewards

}  // namespace LocalServer
