#pragma once

#include <string>
#include <string_view>

#include "localserver/collection/Possessions.h"

namespace LocalServer {

// What content and rewards name by one key: gold, card packs, a title, the cards of a deck.
namespace Bundles {

// How a quest shows it.
struct Summary {
    int64_t Gold = 0;
    int64_t Packs = 0;
    std::string PackType = {};
    std::string Title = {};
};
Summary Summarize(std::string_view key);

// Into the account. Answers a list of what it was, as clients get it: "type", "typeId", "count", "isPremium".
JsonValue Deliver(Possessions& owned, std::string_view key, int64_t count = 1);

}  // namespace Bundles

}  // namespace LocalServer
