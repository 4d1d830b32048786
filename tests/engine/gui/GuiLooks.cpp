/*
 * Draws one panel with many kinds of controls and compares the screen with the stored picture
 * "Gui". EveryControl draws a form on the left and a scrolled list on the right. It feeds the tab,
 * texts and scroll offset back into the controls each pass, so the starting values of its fields
 * are part of the picture.
 */
#include <gtest/gtest.h>

#include "engine/gui/Gui.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// Every control, as a developer tool shows them.
class EveryControl : public Component {
    DESCRIBED(EveryControl, Component)

protected:
    void GuiPass() override {
        Gui::Box(Rect{10, 10, 620, 460}, "");
        Gui::Area area({10, 10, 620, 460}, "window");
        Gui::Box("Developer panel");
        tab = Gui::SelectionGrid(tab, {"Events", "Basics", "Profile", "Analytics", "Inventory"}, 3);
        // Stays open until the pass ends, so the form and the list become its two halves.
        Gui::Row halves;
        DrawForm();
        DrawList();
    }

private:
    void DrawForm() {
        Gui::Column form({.Width = 300, .Style = "box"});
        {
            Gui::Row row;
            Gui::Label("Name", {.Width = 80});
            name = Gui::TextField(name);
        }
        {
            Gui::Row row;
            Gui::Label("Password", {.Width = 80});
            password = Gui::SecretField(password);
        }
        {
            Gui::Row row;
            Gui::Label("Health", {.ExpandsWidth = false});
            Gui::FlexibleSpace();
            Gui::Button("-", {.Width = 30});
            // The result is dropped, so this field shows 30 whatever is typed.
            Gui::TextField("30", {.Width = 30, .Style = "intValueField"});
            Gui::Button("+", {.Width = 30});
        }
        Gui::Toggle(true, "Show deck statistics");
        Gui::Toggle(false, "Show only owned cards");
        Gui::Box("", {.Height = 2, .Style = "separator"});
        notes = Gui::TextArea(notes, {.MinHeight = 60});
        Gui::SetBackgroundTint({1, 0.35f, 0.3f, 1});
        Gui::Button("Resume turn");
        // Tint and enabling hold until they are set again, so both are put back after their one
        // button.
        Gui::SetBackgroundTint(Colour::White);
        Gui::SetEnabled(false);
        Gui::Button("Not now");
        Gui::SetEnabled(true);
        // Closed at the end of the function, before the column that was opened first.
        Gui::Row row;
        Gui::FlexibleSpace();
        Gui::Label("In the middle", {.ExpandsWidth = false});
        Gui::FlexibleSpace();
    }

    void DrawList() {
        Gui::Scroll list(offset);
        for (int i = 1; i <= 40; i++) {
            Gui::Row row;
            Gui::Button("Add", {.Width = 60});
            // Every fifth card has the long name, so rows of different heights mix.
            Gui::Label("Card " + std::to_string(i) + (i % 5 ? "" : ", whose long name takes more than one line"));
        }
    }

    int tab = 1;
    std::string name = "Zoë", password = "secret", notes = "First line\nSecond line";
    Vector2 offset{0, 50};
};

DESCRIBE(EveryControl) {}

TEST(GuiLooks, ShowsEveryControl) {
    TestScreen screen(640, 480);
    screen.Add<EveryControl>();
    screen.Run(0.1);
    // The mouse goes to the right of the form, which is 300 wide; the click then lands within the
    // form.
    screen.MoveMouse(Vector2{580, 240});
    screen.Click(Vector2{180, 364});
    screen.Run(0.1);
    screen.ExpectLooksLike("Gui");
}

}  // namespace
