#include "engine/draw/Markup.h"

#include "base/Text.h"

std::string Markup::Escape(std::string_view text) {
    // Each bracket by itself: a whole text inside the tag could close it.
    return Text::Replace(std::string(text), "<", "<noparse><</noparse>");
}
