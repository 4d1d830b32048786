/*
 * Builds small composite controls out of the plain ones of `Gui`, each drawn anew in every call.
 */
#include "devtools/ToolControls.h"

#include "engine/draw/Screen.h"

void ToolControls::FitToScreen(float width, float height) {
    // Each axis has its own scale: 1024 units on 2048 pixels give 2, whatever the height gives.
    Gui::SetScale({static_cast<float>(Screen::Width()) / width, static_cast<float>(Screen::Height()) / height});
}

void ToolControls::Columns(std::string_view text, float width) {
    Gui::Label(text, {.Width = width, .Style = "columns"});
}

void ToolControls::ErrorLine(std::string_view text) {
    Gui::Label(text, {.Style = "error"});
}

void ToolControls::NameRow(std::string_view name, const FormatArgument& value) {
    Gui::Row row;
    Gui::Label(name, Wide(400));
    Gui::Label(FormatWith("{0}", &value, 1));
}

void ToolControls::CentredTitle(std::string_view title, const Gui::Options& options, float width) {
    Gui::Row row(options);
    // The space on both sides shares what width is left.
    Gui::FlexibleSpace();
    Gui::Label(title, {.Width = width, .ExpandsWidth = false});
    Gui::FlexibleSpace();
}

bool ToolControls::ButtonIf(bool isEnabled, std::string_view text, float width) {
    // The button is drawn even while disabled, which keeps the order of the controls steady.
    Gui::SetEnabled(isEnabled);
    bool isPressed = Gui::Button(text, Wide(width));
    // Later controls are enabled again, whatever held before the call.
    Gui::SetEnabled(true);
    return isPressed;
}

void ToolControls::TextRow(std::string_view caption, std::string& text) {
    Gui::Row row;
    Gui::Label(caption, Wide(200));
    text = Gui::TextField(text, Wide(300));
}
