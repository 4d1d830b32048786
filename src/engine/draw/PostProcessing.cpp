/*
 * Describes the five settings and the component's block of them as properties.
 */
#include "engine/draw/PostProcessing.h"

DESCRIBE(PostProcessing::Settings) {
    PROPERTIES(Temperature, Saturation, Bloom, LensDirt, Vignette);
}

DESCRIBE(PostProcessing) {
    PROPERTY(_values);
}
