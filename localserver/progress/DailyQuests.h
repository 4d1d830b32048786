#pragma once

#include "localserver/collection/Possessions.h"

namespace LocalServer {

// Which quest a player gets next.
namespace DailyQuests {

// Their ids. `taken` are those that the player has or is offered; the new ones come from other givers, if possible. A
// newcomer gets what any deck can do, as long as there is such a quest.
JsonValue::List Roll(size_t count, const JsonValue::List& taken, const Possessions& owned, bool isNewcomer);

}  // namespace DailyQuests

}  // namespace LocalServer
