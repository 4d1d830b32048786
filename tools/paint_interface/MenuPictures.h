#pragma once

#include "Emblems.h"

// What content/templates/Assets.yaml lists: signs of rarities, matches and ranks, rewards, and what lies behind names.
std::vector<PaintedFile> PaintMenuPictures();
