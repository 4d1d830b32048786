#include "modes/landing/SoloLandingState.h"

DESCRIBE(SoloLandingState) {}
