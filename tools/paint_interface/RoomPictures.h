#pragma once

#include "Emblems.h"

// What the rooms of the town are furnished with: boards, signs, shelves, papers, the table and the counter.
std::vector<PaintedFile> PaintRoomPictures();
