#pragma once

#include "engine/Routine.h"

// Films, dialogs, rewards and hints all guide a player. One of them speaks at a time, and here it is decided whose turn
// it is. A hint about a dialog is part of that dialog, and waits for no turn.
namespace Guides {

// True while nobody else guides the player. Hints take turns among themselves.
bool MayHintSpeak();
// For a film or a dialog that nobody has asked for.
bool IsSilent();
RoutineWait Silence();

}  // namespace Guides
