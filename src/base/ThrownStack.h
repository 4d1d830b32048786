#pragma once

#include <string>

// Inside a catch block: the calls that led to the place of the throw, innermost first, one a line. Empty when many
// other exceptions were thrown since then.
std::string StackOfCurrentException();
