#pragma once

#include <optional>

#include "base/Math.h"

class MeshRenderer;
class Rectangle;

// The pixels that something covers.
namespace ScreenRects {

// None when no camera draws it.
std::optional<Rect> Of(const MeshRenderer& mesh);
// It lies on a canvas with a camera.
Rect Of(const Rectangle& rectangle);

}  // namespace ScreenRects
