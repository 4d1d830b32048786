#pragma once

#include <string>

#include "engine/Event.h"

// The player's web browser.
namespace Browser {

// Answers false, with a line in the log, for all but http and https addresses.
bool Open(const std::string& address);
// Where phones get an application, and its new versions.
void OpenStorePage(const std::string& application);
// Tells, perhaps a moment after such a call, that no browser takes the address.
Event<const std::string&>& OnNoAnswer();
// What was opened last. Without a window that is all that happens.
const std::string& LastAddress();

}  // namespace Browser
