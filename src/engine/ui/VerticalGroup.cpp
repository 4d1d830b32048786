/*
 * Describes the vertical group, which adds no properties here.
 */
#include "engine/ui/VerticalGroup.h"

DESCRIBE(VerticalGroup) {}
