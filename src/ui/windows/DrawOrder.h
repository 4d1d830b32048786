#pragma once

#include <vector>

#include "engine/SceneObject.h"

// Where something lies among all that a canvas shows.
namespace DrawOrder {

// Sibling indices from the canvas, or the scene, down to the object: what has the greater place is drawn in front.
using Place = std::vector<int>;
Place PlaceOf(const SceneObject& object, const SceneObject* canvas);

}  // namespace DrawOrder
