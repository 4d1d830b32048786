/*
 * Draws labelled fields whose new value comes back from the same call that draws them. The caller
 * keeps the values and passes them in again at each pass; `IfChanged` turns an untouched control
 * into an empty answer. The number fields go through the text field and convert what was typed.
 * Only `DropdownButton` has state of its own, for its fold and its scroll position.
 */
#include "devtools/match/DebugFields.h"

#include "base/Text.h"
#include "devtools/ToolControls.h"

using namespace ToolControls;

// Half of 300, so 150 units for the control beside its label.
static constexpr float FieldWidth = DebugFields::DisplayWidth / 2;

// Lets a caller act on an edit alone, and not once for every pass in which the field is drawn.
template <class T>
static std::optional<T> IfChanged(const T& before, T now) {
    return now == before ? std::nullopt : std::optional<T>(std::move(now));
}

static void NameField(std::string_view label) {
    Gui::Label(label, {.ExpandsWidth = false});
}

bool DebugFields::DrawFoldoutButton(std::string_view text, bool& isOpen) {
    // The sign is chosen before the click is known, so it follows one pass after the content.
    if (Gui::Button(Format("{0} {1}", isOpen ? "-" : "+", text), {.Style = "foldout"}))
        isOpen = !isOpen;
    return isOpen;
}

std::optional<std::string> DebugFields::DrawTextField(std::string_view label, const std::string& value) {
    Gui::Row row;
    NameField(label);
    return IfChanged(value, Gui::TextField(value, Wide(FieldWidth)));
}

std::optional<bool> DebugFields::DrawBoolField(std::string_view label, bool value) {
    Gui::Row row;
    NameField(label);
    return IfChanged(value, Gui::Toggle(value, "", Wide(FieldWidth)));
}

std::optional<int32_t> DebugFields::DrawIntField(std::string_view label, int32_t value) {
    auto typed = DrawTextField(label, std::to_string(value));
    // Text that gives no number falls back to the old value and so counts as no change. With 12
    // shown, typing 15 answers 15.
    return typed ? IfChanged(value, Text::ToInt(*typed).value_or(value)) : std::nullopt;
}

std::optional<float> DebugFields::DrawFloatField(std::string_view label, float value) {
    auto typed = DrawTextField(label, Format("{0}", value));
    // The old value survives the way to double and back exactly, so the fallback compares as
    // equal.
    return typed ? IfChanged(value, static_cast<float>(Text::ToDouble(*typed).value_or(value))) : std::nullopt;
}

std::optional<int32_t> DebugFields::DrawIntArrowField(std::string_view label, int32_t value) {
    // The label gets 150 - 10 = 140 units; with 30 for each of the three controls the row takes
    // 230 of 300.
    constexpr float ArrowWidth = 30, NumberWidth = 30, LabelWidth = DisplayWidth / 2 - 10;
    Gui::Row row;
    Gui::Label(label, {.Width = LabelWidth, .Style = "small"});
    bool isLess = Gui::Button("-", Wide(ArrowWidth));
    std::string typed = Gui::TextField(std::to_string(value), {.Width = NumberWidth, .Style = "intValueField"});
    bool isMore = Gui::Button("+", Wide(ArrowWidth));
    // Typed text counts only while no arrow is pressed.
    if (!isLess && !isMore)
        return IfChanged(value, Text::ToInt(typed).value_or(value));
    // Counts in 64 bits, because one more than the highest `int32_t` would overflow. That step is
    // refused, as is the one from 0 to -1.
    int64_t next = int64_t{value} + (isMore ? 1 : -1);
    return next < 0 || next > INT32_MAX ? std::nullopt : std::optional(static_cast<int32_t>(next));
}

void DebugFields::DrawInfo(std::string_view description, std::string_view info) {
    Gui::Column column;
    Gui::Label(description);
    Gui::TextArea(info);
}

bool DebugFields::DrawSwitchButton(bool isOn, std::string_view textWhileOn, std::string_view textWhileOff) {
    Colour before = Gui::BackgroundTint();
    Gui::SetBackgroundTint(isOn ? Colour{2, 0.4f, 0.4f, 1} : Colour{0.5f, 1.6f, 0.8f, 1});
    bool isPressed = Gui::Button(isOn ? textWhileOn : textWhileOff);
    // The tint holds for all later controls, so the old one must come back.
    Gui::SetBackgroundTint(before);
    return isPressed;
}

void DebugFields::DrawSplitter() {
    Gui::Box("", {.Height = 2, .Style = "separator"});
}

std::optional<int32_t> DropdownButton::Draw(std::string_view text, const std::vector<std::string>& list,
                                            int32_t selected, Direction direction) {
    // The row or column lasts as long as its scope, so the drawing has to happen inside each
    // branch.
    if (direction == Direction::Horizontal) {
        Gui::Row row;
        return SharedDraw(text, list, selected);
    }
    Gui::Column column;
    return SharedDraw(text, list, selected);
}

std::optional<int32_t> DropdownButton::SharedDraw(std::string_view text, const std::vector<std::string>& list,
                                                  int32_t selected) {
    if (!DebugFields::DrawFoldoutButton(text, _showList))
        return std::nullopt;
    // Declared outside the block, whose end closes the scroll view before the splitter is drawn.
    std::optional<int32_t> chosen;
    {
        Gui::Scroll scroll(_scrollPos, {.Height = 150});
        // Picking the entry that is already selected answers nothing. The list stays open after a
        // choice.
        chosen = IfChanged(selected, Gui::SelectionGrid(selected, list, 1, {.Style = "selectionGrid"}));
    }
    DebugFields::DrawSplitter();
    return chosen;
}
