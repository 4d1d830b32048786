#pragma once

#include "engine/ui/TextField.h"

// Caret and selection of a text field, behind its letters.
class TextFieldMarks : public Graphic {
    DESCRIBED(TextFieldMarks, Graphic)

public:
    static constexpr const char* ObjectName = "Marks";
    Ref<TextField> Field;

protected:
    void Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) override;
};
