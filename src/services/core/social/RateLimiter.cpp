/*
 * Logs and blocks for the stored time, then doubles that time for the next failure.
 */
#include "services/core/social/RateLimiter.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"

void RateLimiter::StartBlocking(std::string_view logPrefix) {
    Log::Warning(Format("{0}: RateLimiter blocking for {1} seconds.", logPrefix, _blockDuration_Seconds));
    _blockUntilTime = DateTime::SteadyUtcNow() + TimeSpan::FromSeconds(_blockDuration_Seconds);
    // After 320 seconds the next step would be 640, so 600 is kept.
    _blockDuration_Seconds = std::min(2 * _blockDuration_Seconds, MaxDuration_Seconds);
}
