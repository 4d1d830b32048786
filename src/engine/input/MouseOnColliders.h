#pragma once

#include "base/Math.h"
#include "engine/Ref.h"

class SceneObject;

// Tells colliders what the mouse or the first finger does over them.
namespace MouseOnColliders {

// What would hear a press there, where no UI lies in front; none where nothing does.
Ref<SceneObject> TakerAt(Vector2 screen);

// The engine calls it in each frame.
void SendEvents();

}  // namespace MouseOnColliders
