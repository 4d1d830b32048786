#pragma once

#include <string_view>
#include <vector>

#include "PaintedFile.h"

// What the rooms of the town are furnished with: boards, signs, shelves, papers, the table and the counter.
// All of it, or one file.
std::vector<PaintedFile> PaintRoomPictures(std::string_view file = {});
