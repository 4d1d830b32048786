/*
 * Draws a dialog as its methods are called. The constructor covers the screen first and then opens
 * the area, which lasts as long as the object. Each method adds one centred row to it and hands
 * clicks or edited text straight back.
 */
#include "services/core/dialogs/DialogBox.h"

#include "engine/draw/Screen.h"

// The dark cover keeps the player from pressing what is behind the dialog. It is two boxes deep, because one alone lets
// much shine through.
static Rect CoverScreenAndPlace(Vector2 size) {
    Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    Gui::Box(Rect{0, 0, screen.x, screen.y}, "");
    Gui::Box(Rect{0, 0, screen.x, screen.y}, "");
    // On a screen of 1920 by 1080, a box of 400 by 200 gets its corner at 760, 440.
    Vector2 corner = (screen - size) * 0.5f;
    return {corner.x, corner.y, size.x, size.y};
}

namespace {

// The row opens before the first space and closes after the second, so both lie inside it and push
// the content to the middle.
struct CentredRow {
    Gui::Row Row;
    CentredRow() { Gui::FlexibleSpace(); }
    ~CentredRow() { Gui::FlexibleSpace(); }
};

}  // namespace

DialogBox::DialogBox(Vector2 size) : _area(CoverScreenAndPlace(size), "box") {}

void DialogBox::Text(const std::string& text) {
    CentredRow row;
    Gui::Label(text, {.ExpandsWidth = false});
}

bool DialogBox::Button(const std::string& text, bool isEnabled) {
    CentredRow row;
    Gui::SetEnabled(isEnabled);
    bool isClicked = Gui::Button(text, {.ExpandsWidth = false});
    // Otherwise a disabled button would also disable the controls drawn after it.
    Gui::SetEnabled(true);
    return isClicked;
}

int DialogBox::Buttons(const std::string& first, const std::string& second) {
    CentredRow row;
    bool isFirst = Gui::Button(first, {.ExpandsWidth = false});
    bool isSecond = Gui::Button(second, {.ExpandsWidth = false});
    return isFirst ? 0 : isSecond ? 1 : -1;
}

void DialogBox::Field(const std::string& label, std::string& text, bool isSecret) {
    constexpr Gui::Options width{.Width = 200};
    CentredRow row;
    Gui::Label(label, {.ExpandsWidth = false});
    text = isSecret ? Gui::SecretField(text, width) : Gui::TextField(text, width);
}
