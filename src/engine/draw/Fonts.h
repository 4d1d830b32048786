#pragma once

#include <string_view>

using PangoContext = struct _PangoContext;

// What texts are laid out with: only the fonts of content/fonts/, without hinting, so that every machine breaks lines
// at the same places and a text keeps its shape at every size.
PangoContext* FontContext();
// False for a text that needs other fonts: players also write emoji, or in scripts that no text of the client has.
bool HasShippedLetters(std::string_view text);
// For such texts: the fonts of this machine stand behind the shipped ones.
PangoContext* WiderFontContext();
