#pragma once

#include <vector>

#include "PaintedFile.h"

// Wrappers of packs, the cloth on which they are opened, and what rewards are made of.
std::vector<PaintedFile> PaintPackPictures();
