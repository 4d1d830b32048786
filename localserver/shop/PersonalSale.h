#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// Each new player gets one personal offer, for a day.
namespace PersonalSale {

// Its day does not pass before the menu opens, where the player sees it. Does nothing when it has begun.
void Begin(LocalBackend& backend, const std::string& ouid);
int64_t SecondsLeft(const LocalBackend& backend, const std::string& ouid);

}  // namespace PersonalSale

}  // namespace LocalServer
