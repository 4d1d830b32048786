#pragma once

#include <string>

// The system's clipboard. Without a window it is kept in memory.
namespace Clipboard {

std::string Text();
void SetText(const std::string& text);

}  // namespace Clipboard
