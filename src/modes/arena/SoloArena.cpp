#include "modes/arena/SoloArena.h"

DESCRIBE(SoloArena) {}
