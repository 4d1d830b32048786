#pragma once

#include <string>

// Inside a catch block: the calls that led to the place of the throw, innermost first, one a line. Empty when many
// other exceptions were thrown since then.
std::string StackOfCurrentException();

// The first stack needs the symbols of the whole program, which take longer to read than a frame: for a thread of its
// own. Meanwhile no library can be loaded.
void ReadSymbolsAhead();
