#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// Each new player gets one personal offer, for a day.
namespace PersonalSale {

// Its day does not pass while the player cannot open the shop yet. Does nothing when it has begun.
void Begin(LocalBackend& backend, const std::string& ouid);
int64_t SecondsLeft(const LocalBackend& backend, const std::string& ouid);

}  // namespace PersonalSale

}  // namespace LocalServer
