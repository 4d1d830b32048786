#pragma once

#include "base/Math.h"
#include "engine/Ref.h"

class SceneObject;

// Tells colliders what the mouse or the first finger does over them.
namespace MouseOnColliders {

// The object that would hear a press there. Only to be asked where no UI lies in front.
Ref<SceneObject> TakerAt(Vector2 screen);

// The engine calls it in each frame.
void SendEvents();

}  // namespace MouseOnColliders
