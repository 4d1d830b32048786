#pragma once

#include <string>

#include "localserver/matches/WeeklyEvent.h"

namespace LocalServer {

// All players of an event, the best first.
namespace EventLeaderboard {

// From 1; 0 for somebody who has not played.
int64_t RankOf(const LocalBackend& backend, WeeklyEvent event, const std::string& ouid);
// `action` asks for "page" and "pageSize".
JsonValue DescribePage(const LocalBackend& backend, WeeklyEvent event, const Action& action);

}  // namespace EventLeaderboard

}  // namespace LocalServer
