#pragma once

#include <string>

#include "localserver/LocalBackend.h"
#include "services/core/OnboardingProgress.h"

namespace LocalServer {

// Who a player is, as clients get it.
namespace Profiles {

// Holds also what only the player may know, such as the gold.
JsonValue Describe(LocalBackend& backend, const std::string& ouid);
// What the player has chosen to look like.
JsonValue DescribeSelection(const LocalBackend& backend, const std::string& ouid);
// The bits of what the player has seen and done by now.
void AddOnboardingFlags(LocalBackend& backend, const std::string& ouid, int64_t added);

}  // namespace Profiles

}  // namespace LocalServer
