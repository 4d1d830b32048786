/*
 * Completes the class description of AnimationSequence, the base of match sequences.
 */
#include "match/sequences/AnimationSequence.h"

DESCRIBE(AnimationSequence) {}
