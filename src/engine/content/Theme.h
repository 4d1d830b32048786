#pragma once

#include <string>
#include <vector>

class ContentSource;
struct ContentNode;

// The values of `content/theme.yaml`. Templates and scenes write $gold for the one that is named "gold" there; in
// quotes it is a text like any other. May be used from any thread.
namespace Theme {

// Puts the values in place of their names.
void Apply(ContentNode& authored, const ContentSource& source, std::vector<std::string>& errors);
// The file is read anew when it is needed next.
void Forget();

}  // namespace Theme
