#pragma once

#include "engine/SceneObject.h"

// Adds a component that has its fields when it wakes.
template <class T, class SetFields>
void AddWhileAsleep(SceneObject& object, SetFields setFields) {
    bool wasActive = object.IsActiveSelf();
    object.SetActive(false);
    setFields(*object.AddComponent<T>());
    object.SetActive(wasActive);
}
