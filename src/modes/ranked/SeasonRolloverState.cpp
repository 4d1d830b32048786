#include "modes/ranked/SeasonRolloverState.h"

DESCRIBE(SeasonRolloverState) {}
