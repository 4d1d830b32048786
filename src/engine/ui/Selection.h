#pragma once

#include "engine/Ref.h"

class SceneObject;

// The one object that the keyboard speaks to.
namespace Selection {

Ref<SceneObject> Current();
// The old one is told before the new one. Selecting the same object again does nothing.
void Set(const Ref<SceneObject>& object);
void Clear();
// Whether the player came there by keyboard, so that controls show it.
bool IsByKeyboard();

// Whether arrows, Return and Escape are sent to the selected object.
bool SendsNavigation();
void SetSendsNavigation(bool sends);

}  // namespace Selection
