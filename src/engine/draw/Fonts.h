#pragma once

using PangoContext = struct _PangoContext;

// What texts are laid out with: only the fonts of content/fonts/, without hinting, so that every machine breaks lines
// at the same places and a text keeps its shape at every size.
PangoContext* FontContext();
