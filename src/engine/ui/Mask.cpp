/*
 * Looks up the rectangle by which the mask cuts.
 */
#include "engine/ui/Mask.h"

DESCRIBE(Mask) {}

Rectangle& Mask::Rectangle() const {
    return ::Rectangle::Of(*this);
}
