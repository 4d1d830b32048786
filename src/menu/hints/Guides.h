#pragma once

#include "engine/Routine.h"

// Films, dialogs, rewards and hints all guide a player. A film that nobody has asked for waits for the others.
namespace Guides {

bool IsSilent();
RoutineWait Silence();

}  // namespace Guides
