#pragma once

#include <string>

#include "engine/Event.h"

// The player's web browser.
namespace Browser {

// Answers false, with a line in the log, for all but http and https addresses.
bool Open(const std::string& address);
// It turns out, perhaps a moment later, that no browser opens the address.
Event<const std::string&>& OnNoAnswer();
// What was opened last. Without a window that is all that happens.
const std::string& LastAddress();

}  // namespace Browser
