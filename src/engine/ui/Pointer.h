#pragma once

#include "base/Math.h"
#include "engine/Ref.h"

class SceneObject;

// Leads the mouse and the fingers to the UI.
namespace Pointer {

inline constexpr int Mouse = -1;

// True only over graphics that are pointer targets. `finger` is the id of a touch.
bool IsOverUi(int finger = Mouse);
// The front-most object that the pointer would hit there.
Ref<SceneObject> Hit(Vector2 screen);

// How far a press must move before it is a drag, in pixels.
inline constexpr float DragDistance = 10;
// How soon presses must follow each other to count as one double click, in seconds.
inline constexpr double DoubleClickTime = 0.3;

}  // namespace Pointer
