#pragma once

#include <string_view>

#include "engine/draw/Picture.h"

// True-colour and grey pictures, plain or run-length encoded. Throws std::runtime_error.
Picture DecodeTga(std::string_view file);
