#pragma once

#include "Emblems.h"

// Wrappers of packs, the cloth on which they are opened, and what rewards are made of.
std::vector<PaintedFile> PaintPackPictures();
