#pragma once

#include <string_view>
#include <vector>

#include "PaintedFile.h"

// The lines, slots and glows that lie on every mat.
std::vector<PaintedFile> PaintBoardParts();
// The table of one mat, or of all for an empty name, with the frame around its field. Each takes a while.
std::vector<PaintedFile> PaintTables(std::string_view name);
