#pragma once

#include "engine/ui/Image.h"

// Meant for the sprites of the UI, so that a fault of a graphics driver can be met in one place. Most are set without
// it.
namespace EngineBugBypass {

inline void Image_SetSprite(Image& image, Asset<Sprite> sprite) {
    image.SetSprite(std::move(sprite));
}

}  // namespace EngineBugBypass
