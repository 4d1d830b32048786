#pragma once

#include <string>
#include <vector>

class SceneObject;

// With the objects above it: "UI/CanvasRoot/Shop/_buy".
std::string PathOf(const SceneObject& object);

// Of all that is to be seen on a canvas now: texts that run out of their boxes, and controls outside the screen.
std::vector<std::string> FindLayoutFaults();
