#pragma once

#include <string>

#include "engine/gui/Gui.h"

// The box that all plain dialogs are drawn in: in the middle of the screen, over everything else. Each call is a row,
// with its content in the middle.
class DialogBox {
public:
    explicit DialogBox(Vector2 size);

    void Text(const std::string& text);
    // True when it was clicked.
    bool Button(const std::string& text, bool isEnabled = true);
    // Which of the two was clicked: 0, 1, or -1 for none.
    int Buttons(const std::string& first, const std::string& second);
    void Field(const std::string& label, std::string& text, bool isSecret = false);

private:
    Gui::Area _area;
};
