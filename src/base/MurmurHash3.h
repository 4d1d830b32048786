#pragma once

#include <cstdint>
#include <iosfwd>
#include <string_view>

// The one hash that turns names and paths into keys: content, assets and the backend store its results. Upper and lower
// case differ.
namespace MurmurHash3 {

int32_t Hash(std::string_view text);
// All that is left of the stream.
int32_t Hash(std::istream& stream);

}  // namespace MurmurHash3
