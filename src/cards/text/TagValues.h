#pragma once

#include "cards/text/CardTextTags.h"

// What the numbered tags of a card's text stand for.
namespace DynamicTextUtilities {

struct TagText {
    std::string Text;
    // The value can change during a match.
    bool IsVarying = false;
};

// A number that only a match can tell counts as 0.
TagText EvaluateTextTagString(const CardTextContext& context, int32_t tag, int32_t constantModifier);
// The value for a condition. A number that only a match can tell is -1 there.
int32_t EvaluateTextTag(const CardTextContext& context, int32_t tag);

}  // namespace DynamicTextUtilities
