#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

#include "engine/draw/Picture.h"

// True-colour and grey pictures, plain or run-length encoded. Throws std::runtime_error.
Picture DecodeTga(std::string_view file);
// As the file claims it.
std::pair<uint64_t, uint64_t> SizeOfTga(std::string_view file);
