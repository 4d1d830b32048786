#pragma once

#include "engine/Routine.h"

// Runs the routines of plain objects. They go on over scene changes until they end or are stopped.
class CoroutineHandler {
public:
    static RoutineHandle Start(Routine routine);
    static void Stop(const RoutineHandle& routine);
};
