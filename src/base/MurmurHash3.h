#pragma once

#include <cstdint>
#include <string_view>

// The one hash that turns names and paths into keys: content, assets and the backend store its results. Upper and lower
// case differ.
namespace MurmurHash3 {

int32_t Hash(std::string_view text);

}  // namespace MurmurHash3
