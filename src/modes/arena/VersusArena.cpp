#include "modes/arena/VersusArena.h"

DESCRIBE(VersusArena) {}
