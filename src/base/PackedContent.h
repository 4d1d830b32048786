#pragma once

#include <string>
#include <string_view>

#include "base/ContentNode.h"

// Authored files in the form that ships, so that a start reads no YAML; ContentNode::Parse takes both. May be called
// from any thread.
namespace PackedContent {

std::string Write(const ContentNode& root);
bool IsPacked(std::string_view bytes);
// Throws std::runtime_error when the bytes are damaged.
ContentNode Read(std::string_view bytes);

}  // namespace PackedContent
