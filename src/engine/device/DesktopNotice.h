#pragma once

#include <string>

// For a client that ends before it has a window of its own.
namespace DesktopNotice {

// Waits until the player has read it. Without a desktop nothing happens.
void Show(const std::string& title, const std::string& text);

}  // namespace DesktopNotice
