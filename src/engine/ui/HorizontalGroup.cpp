/*
 * Describes HorizontalGroup, which adds no fields of its own.
 */
#include "engine/ui/HorizontalGroup.h"

DESCRIBE(HorizontalGroup) {}
