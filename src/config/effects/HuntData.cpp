/*
 * Lists the name, success count and requirements of a hunt step.
 */
#include "config/effects/HuntData.h"

DESCRIBE(HuntData, Name, NumSuccesses, HuntRequirements);
