#pragma once

#include <string>
#include <vector>

#include "base/Math.h"

// The bytes of an MP4 film: each colour fills it for half a second, while a tone is heard.
std::string FilmFile(const std::vector<Colour>& colours);
