#pragma once

#include <vector>

#include "PaintedFile.h"

// The arrow of the hints, the marker of the next quest, and the scroll of the intro.
std::vector<PaintedFile> PaintTutorialPictures();
