#pragma once

#include <string>
#include <string_view>

#include "config/modes/RewardKinds.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Rewards that wait until the player claims them, part by part.
namespace PendingRewards {

using Source = RewardSource;
using Container = RewardContainerType;

// One part of a reward, as clients get it: an amount of "gold", "gems" or "tickets", or what Bundles.h knows by its
// key. "bundleCount" makes several of that, and "rarity" a better container.
JsonValue Money(std::string_view currency, int64_t amount, Container container = Container::Bag);
JsonValue Goods(std::string_view bundleKey, Container container);

// `content` is such a part, or a list of them. The client is told.
void Add(LocalBackend& backend, const std::string& ouid, Source source, JsonValue content);
// The player only looks at these: the account has the content already, with what `Bundles::Deliver` has answered as the
// "items" of each part.
void AddDelivered(LocalBackend& backend, const std::string& ouid, JsonValue::List content);

}  // namespace PendingRewards

}  // namespace LocalServer
