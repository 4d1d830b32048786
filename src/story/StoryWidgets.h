#pragma once

#include <string>
#include <vector>

#include "engine/Ref.h"
#include "engine/Routine.h"

class Image;
class SceneObject;

// What the windows of the stories share.
namespace StoryWidgets {

// An object that is visible already stays so, without a blink.
void FadeIn(SceneObject& object);
void FadeOut(SceneObject& object);
// Also ends a fade that is under way.
void HideAtOnce(SceneObject& object);

// Rows of a list come one after another. Each has a canvas group.
void WriteOneByOne(const std::vector<Ref<SceneObject>>& rows);
// A picture that does not exist leaves the one that is shown.
Routine LoadPicture(Ref<Image> image, std::string path);

}  // namespace StoryWidgets
