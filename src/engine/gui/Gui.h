#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Math.h"
#include "engine/gui/GuiSkin.h"

class Texture;

// Controls that code asks for anew in each frame: for developer tools, and for dialogs before there are any windows.
// They lie above everything else. Only for use in Component::GuiPass:
//
//     void Greeting::GuiPass() {
//         Gui::Area area({10, 10, 300, 160}, "box");
//         {
//             Gui::Row row;
//             Gui::Label("Your name:", {.Width = 100});
//             _name = Gui::TextField(_name);
//         }
//         if (Gui::Button("Greet"))
//             Greet(_name);
//     }
//
// There is one pass a frame, which arranges, answers and draws. Each call answers what the player has done with that
// control since the last frame; controls are told apart by their order within their group. Rectangles are measured
// from the upper left corner, of the area or else the screen, y downwards. All texts are shown plain.
namespace Gui {

// 0 = as large as it needs to be.
struct Options {
    float Width = 0;
    float Height = 0;
    float MinHeight = 0;
    // Takes a share of the width that is left over.
    bool ExpandsWidth = true;
    // A style of the skin; empty = that of the control.
    std::string_view Style = {};
};

// --- State: for the controls that follow, until the end of the component's pass ---

void SetScale(Vector2 scale);
// None = the default one.
void SetSkin(Asset<GuiSkin> skin);
void SetEnabled(bool enabled);
Colour BackgroundTint();
void SetBackgroundTint(const Colour& tint);

// --- Arrangement: each holds what is called while it lives ---

class Group {
public:
    Group(const Group&) = delete;
    ~Group();

protected:
    Group() = default;
};

// A column at a fixed place.
class Area : public Group {
public:
    explicit Area(const Rect& place, std::string_view style = {});
};

class Row : public Group {
public:
    explicit Row(const Options& options = {});
};

class Column : public Group {
public:
    explicit Column(const Options& options = {});
};

// A column of any length, of which a part is seen. `offset` is how far it is scrolled to the right and down.
class Scroll : public Group {
public:
    explicit Scroll(Vector2& offset, const Options& options = {});
};

void Space(float length);
// Takes all that is left over, or an equal share of it.
void FlexibleSpace();

// Of the last control or finished group, as it was last seen; empty for one that is new.
Rect LastRectangle();

// --- Controls: in the present group, or at a fixed place ---

void Label(std::string_view text, const Options& options = {});
void Label(const Asset<Texture>& picture, const Options& options = {});
void Box(std::string_view text, const Options& options = {});
void Box(const Rect& place, std::string_view text, std::string_view style = {});

// True when it was clicked.
bool Button(std::string_view text, const Options& options = {});
bool Button(const Rect& place, std::string_view text, std::string_view style = {});

// Controls that hold a value answer the new one.
bool Toggle(bool isOn, std::string_view text, const Options& options = {});
// `mostCharacters`: 0 = any number.
std::string TextField(std::string_view text, const Options& options = {}, int mostCharacters = 0);
// Shows dots.
std::string SecretField(std::string_view text, const Options& options = {});
// Several lines.
std::string TextArea(std::string_view text, const Options& options = {});
// Places in `texts`; -1 = none. A click on the selected one answers it again.
int SelectionGrid(int selected, const std::vector<std::string>& texts, int columns, const Options& options = {});

}  // namespace Gui
