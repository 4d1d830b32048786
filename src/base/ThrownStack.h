#pragma once

#include <string>

// Inside a catch block: the calls that led to the place of the throw, innermost first, one a line. Empty when many
// other exceptions were thrown since then.
std::string StackOfCurrentException();

// The first stack needs the symbols of the whole program, which take a while to read. This does it on a thread of its
// own, so that no frame has to wait for them.
void ReadSymbolsAhead();
