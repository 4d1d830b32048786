#pragma once

#include <string>

#include "base/Math.h"
#include "engine/Ref.h"
#include "engine/Routine.h"

class Image;

namespace UiPictures {

// Shows the picture of a card, a lane or a character. When there is none at that path, the image keeps the one it has.
Routine Load(Ref<Image> image, std::string path);
// Shows a detail of a square picture in the frame above it. Offset and scale count in widths of the frame.
void Crop(Image& image, Vector2 offset, float scale);

}  // namespace UiPictures
