#pragma once

#include <string>

#include "base/Math.h"
#include "engine/Answer.h"
#include "engine/Ref.h"
#include "engine/Routine.h"

class Rectangle;
class SceneObject;
class Selectable;
class UiEvent;

// What packs, cards and rewards that lie in the menu's world have in common.
namespace OnTheTable {

// Anchors a rectangle exactly where the main camera sees the point.
void AnchorOver(Rectangle& rectangle, const Vector3& worldPoint);

// Added when the object has none.
Ref<Selectable> SelectableOf(SceneObject& object);

// Hands a gamepad's "cancel" on to the window in front, when the object counts as a part of that window.
void PassCancelOn(const SceneObject& object, UiEvent& event);

// Copies a template of the catalog. Answers none for one that cannot be had, or when the parent has gone meanwhile.
// The error, with the path for {0}, is for a template that the catalog promised and doesn't have.
Routine Load(std::string path, Ref<SceneObject> parent, Answer<Ref<SceneObject>> loaded,
             const char* errorWhenMissing = nullptr);

// Fades "_alpha" of all meshes of a highlight; one that has faded out becomes inactive.
void FadeHighlight(SceneObject& highlight, bool isOn, float seconds);

}  // namespace OnTheTable
