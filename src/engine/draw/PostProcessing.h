#pragma once

#include "engine/Component.h"

// Changes the finished picture of the camera on its object, while it is enabled.
class PostProcessing : public Component {
    DESCRIBED(PostProcessing, Component)

public:
    struct Settings {
        DESCRIBED(Settings)
        // Below 0 colder, above 0 warmer, -100 to 100.
        float Temperature = 0;
        float Saturation = 1;
        float Bloom = 0;
        float LensDirt = 0;
        float Vignette = 0;
    };

    const Settings& Values() const { return _values; }
    void SetValues(const Settings& values) { _values = values; }

private:
    Settings _values;
};
