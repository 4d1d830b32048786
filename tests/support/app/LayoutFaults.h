#pragma once

#include <string>
#include <vector>

class Rectangle;
class SceneObject;

// With the objects above it: "UI/CanvasRoot/Shop/_buy".
std::string PathOf(const SceneObject& object);

// Of all that is to be seen on a canvas now: texts that run out of their boxes or of the screen, and controls
// outside it.
std::vector<std::string> FindLayoutFaults();

// Texts that are too small to be read, but for those on small cards.
std::vector<std::string> FindSmallTexts();

// Controls that lie under another one of the same window. Until somebody has given a window something to show, it may
// hold several for one place.
std::vector<std::string> FindCoveredControls();

// Words of other windows that lie under a box.
std::vector<std::string> FindWordsUnder(const Rectangle& box);
