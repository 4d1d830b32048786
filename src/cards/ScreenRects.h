#pragma once

#include <optional>

#include "base/Math.h"
#include "engine/Ref.h"

class Camera;
class MeshRenderer;
class Rectangle;
class SceneObject;

// The pixels that something covers.
namespace ScreenRects {

// The camera that draws the object's layer onto the screen; may be none.
Ref<Camera> CameraOf(const SceneObject& object);

// None when no camera draws it.
std::optional<Rect> Of(const MeshRenderer& mesh);
// The rectangle must lie on a canvas with a camera.
Rect Of(const Rectangle& rectangle);

bool Overlap(const Rect& a, const Rect& b);

}  // namespace ScreenRects
