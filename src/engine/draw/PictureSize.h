#pragma once

#include <string_view>
#include <utility>

namespace PictureSize {

// Width and height, as the head of a PNG, JPEG or TGA file tells them. Throws like Picture::Decode.
std::pair<int, int> Read(std::string_view file);

}  // namespace PictureSize
