#pragma once

#include <string>

#include "base/Math.h"

// What the plain dialogs are drawn with, in each GUI pass: a box in the middle of the screen with rows of centred
// controls. Whoever can draw puts itself in here.
class DialogGui {
public:
    inline static DialogGui* Current = nullptr;

    virtual ~DialogGui() = default;

    // Covers the screen behind the box.
    virtual void BeginBox(Vector2 size) = 0;
    virtual void EndBox() = 0;
    // What stands between these shares one row.
    virtual void BeginRow() = 0;
    virtual void EndRow() = 0;

    virtual void Text(const std::string& text) = 0;
    // True in the pass in which it was clicked.
    virtual bool Button(const std::string& text, bool isEnabled = true) = 0;
    virtual void Field(const std::string& label, std::string& text, bool isMasked = false) = 0;
};
