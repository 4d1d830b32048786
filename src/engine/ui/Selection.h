#pragma once

#include <functional>

#include "engine/Ref.h"

class SceneObject;

// The one object that the keyboard speaks to.
namespace Selection {

Ref<SceneObject> Current();
// The old one is told before the new one. Selecting the same object again does nothing.
void Set(const Ref<SceneObject>& object);
inline void Clear() {
    Set(nullptr);
}
// Whether the player uses the keys to get around, so that controls show which one is selected.
bool IsByKeyboard();
// For other devices that lead from one control to the next.
void SetByKeyboard(bool isByKeyboard);

// Whether automatic navigation may lead to an object, and arrows and Return reach it once it is selected. Whoever knows
// about windows sets the limit; without one all may be reached.
using Limit = std::function<bool(const SceneObject& object)>;
void SetLimit(Limit limit);
bool IsWithinLimit(const SceneObject& object);

// Whether arrows, Return and Escape are sent to the selected object.
bool SendsNavigation();
void SetSendsNavigation(bool sends);

// Whether the selected control keeps this frame's input to itself, like a text field.
bool IsBusy();
// Whether a control, or a window around it, used this frame's Escape. A text field ends its work and leaves it to
// others.
bool HasUsedEscape();
// Whether a text field took this frame's Return, also if it has given up the focus since.
bool HasUsedReturn();

// Whether Return, or a gamepad's button for it, may press the object now. It is asked when the key has gone down, and
// then counts as a press at the same place as the last one.
bool TakesReturn(const Ref<SceneObject>& object);

// The engine calls it in each frame: sends the events that follow from the keys.
void SendEvents();

}  // namespace Selection
