#pragma once

#include <cstdint>
#include <vector>

#include "localserver/collection/Possessions.h"

namespace LocalServer {

// Which quest a player gets next.
namespace DailyQuests {

// Their ids. `taken` are those that the player has or is offered; the new ones come from other givers, if possible. A
// newcomer gets what any deck can do, as long as there is such a quest.
std::vector<int32_t> Roll(size_t count, const std::vector<int32_t>& taken, const Possessions& owned, bool isNewcomer);

}  // namespace DailyQuests

}  // namespace LocalServer
