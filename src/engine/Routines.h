#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/Routine.h"

class Component;

// Runs the frame routines. For the engine; everybody else uses Component::StartRoutine and RoutineHandle.
namespace Routines {

RoutineHandle Start(Component& host, Routine routine);

// Grows with every start, so that those of before a moment can be told from those of after it.
uint64_t LastStart();
void StopAll(Component& host, uint64_t startedUpTo = UINT64_MAX);

size_t RunningCount();

// Steps of a frame.
void RunFrame();
void RunEndOfFrame();

// Ends member routines of destroyed components that others still run, before the memory of these components goes.
void EndMembersOfDestroyed();

}  // namespace Routines
