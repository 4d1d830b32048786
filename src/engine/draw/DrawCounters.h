#pragma once

#include "engine/draw/Drawing.h"

// What the frame being drawn has cost so far.
inline DrawStatistics& Counters() {
    static DrawStatistics counters;
    return counters;
}
