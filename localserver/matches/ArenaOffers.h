#pragma once

#include "base/JsonValue.h"

struct ArenaClass;

namespace LocalServer {

// What chance brings into arena runs, as clients get it.
namespace ArenaOffers {

// The player takes one of each of these; they are listed by their ids. Cards are of one rarity, so that the choice is
// no question of worth, and no second copies of unique ones.
JsonValue::List Classes();
JsonValue::List Cards(const ArenaClass& arenaClass, const JsonValue::List& deck);
// The matches of a solo run. The boss is the last one.
JsonValue::List Opponents();

}  // namespace ArenaOffers

}  // namespace LocalServer
