#pragma once

#include <string>
#include <vector>

#include "base/Math.h"

// The bytes of an MP4 film: each colour fills its upper half for half a second, while a tone is heard. The
// lower half is black.
std::string FilmFile(const std::vector<Colour>& colours);
