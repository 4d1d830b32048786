#include "engine/draw/PostProcessing.h"

DESCRIBE(PostProcessing::Settings) {
    FIELD_AS("temperature", Temperature);
    FIELD_AS("saturation", Saturation);
    FIELD_AS("bloom", Bloom);
    FIELD_AS("lensDirt", LensDirt);
    FIELD_AS("vignette", Vignette);
}

DESCRIBE(PostProcessing) {
    FIELD_AS("values", _values);
}
