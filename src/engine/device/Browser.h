#pragma once

#include <string>

// The player's web browser.
namespace Browser {

// Answers false, with a line in the log, for all but http and https addresses and when there is no browser.
bool Open(const std::string& address);
// What was opened last. Without a window that is all that happens.
const std::string& LastAddress();

}  // namespace Browser
