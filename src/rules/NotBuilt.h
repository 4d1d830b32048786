#pragma once

#include <stdexcept>

#include "base/Log.h"

#pragma clang diagnostic ignored "-Wunused-parameter"

// Stands in for what is declared but not written yet. Gone when the last use is.
template <class T = void>
T NotBuilt(const char* what) {
    Log::Error(std::string("Not built: ") + what);
    return T();
}
