#pragma once

#include <string_view>

#include "engine/GameTime.h"
#include "engine/net/HttpRequest.h"

// How often something is asked of a server before it counts as failed. A line that breaks is often back in seconds.
class Tries {
public:
    // After a failure. False when it is enough, and on a full disk.
    bool TryAgain(std::string_view error) {
        constexpr int Most = 5;
        _next = GameTime::RealSinceStart() + _made;
        return _made++ < Most && error != HttpRequest::NotWritten;
    }
    // Each pause is longer than the one before.
    bool IsDue() const { return GameTime::RealSinceStart() >= _next; }

private:
    int _made = 1;
    double _next = 0;
};
