#pragma once

#include <vector>

#include "PaintedFile.h"

// What a match shows around its cards: avatars' frames, the ring, mana, timers, the log's signs, and badges of ranks.
std::vector<PaintedFile> PaintHudPictures();
