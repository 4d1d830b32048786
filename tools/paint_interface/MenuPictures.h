#pragma once

#include <vector>

#include "PaintedFile.h"

// What the template Assets lists: signs of rarities, matches and ranks, rewards, and what lies behind names.
std::vector<PaintedFile> PaintMenuPictures();
