#pragma once

#include <cstdint>
#include <vector>

#include "localserver/records/Account.h"

struct ArenaClass;

namespace LocalServer {

// What chance brings into arena runs.
namespace ArenaOffers {

// The player takes one of each of these; they are listed by their ids. Cards are of one rarity, so that the choice is
// no question of worth, and no second copies of unique ones.
std::vector<int32_t> Classes();
std::vector<int32_t> Cards(const ArenaClass& arenaClass, const std::vector<int32_t>& deck);
// The cards of somebody who has taken the first of all that was offered.
std::vector<int32_t> Draft();
// The matches of a solo run. The boss is the last one.
std::vector<ArenaMatch> Opponents();
// All whom the computer plays in practice, each once.
std::vector<int32_t> People();

}  // namespace ArenaOffers

}  // namespace LocalServer
