#include "modes/landing/VersusLandingState.h"

DESCRIBE(VersusLandingState) {}
