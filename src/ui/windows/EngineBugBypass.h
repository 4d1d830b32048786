#pragma once

#include "engine/ui/Image.h"

// All images of the UI get their sprites here, so that a fault of a graphics driver can be met in one place.
namespace EngineBugBypass {

inline void Image_SetSprite(Image& image, Asset<Sprite> sprite) {
    image.SetSprite(std::move(sprite));
}

}  // namespace EngineBugBypass
