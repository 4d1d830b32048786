#pragma once

#include <cstdint>
#include <string_view>

#include "base/DateTime.h"

// Holds back what has failed: for 5 seconds, and twice as long after each further failure, up to 10 minutes.
class RateLimiter {
public:
    bool IsBlocking() const { return DateTime::SteadyUtcNow() < _blockUntilTime; }
    void StartBlocking(std::string_view logPrefix);
    void StopBlocking() { *this = RateLimiter(); }

private:
    static constexpr int32_t MinDuration_Seconds = 5;
    static constexpr int32_t MaxDuration_Seconds = 600;

    DateTime _blockUntilTime;
    int32_t _blockDuration_Seconds = MinDuration_Seconds;
};
