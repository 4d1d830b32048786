#pragma once

#include <string>

#include "engine/Component.h"

// Loads pictures by path into one image. A picture that arrives late never replaces one that was asked for after it.
class LatestPicture {
public:
    // Until it arrives, and when there is no such picture, the image shows what it showed.
    void Show(const Ref<Image>& image, const std::string& path);
    void Stop() const { _load.Stop(); }

private:
    RoutineHandle _load;
};
