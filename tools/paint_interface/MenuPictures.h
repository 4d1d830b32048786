#pragma once

#include "Emblems.h"

// What the template Assets lists: signs of rarities, matches and ranks, rewards, and what lies behind names.
std::vector<PaintedFile> PaintMenuPictures();
