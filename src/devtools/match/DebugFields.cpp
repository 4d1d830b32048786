#include "devtools/match/DebugFields.h"

#include "base/Text.h"
#include "devtools/ToolControls.h"

using namespace ToolControls;

static constexpr float FieldWidth = 120;

template <class T>
static std::optional<T> IfChanged(const T& before, T now) {
    return now == before ? std::nullopt : std::optional<T>(std::move(now));
}

bool DebugFields::DrawFoldoutButton(std::string_view text, bool& isOpen) {
    if (Gui::Button(Format("{0} {1}", isOpen ? "-" : "+", text), {.Style = "foldout"}))
        isOpen = !isOpen;
    return isOpen;
}

std::optional<std::string> DebugFields::DrawTextField(std::string_view label, const std::string& value) {
    Gui::Row row;
    Gui::Label(label);
    return IfChanged(value, Gui::TextField(value, Wide(FieldWidth)));
}

std::optional<bool> DebugFields::DrawBoolField(std::string_view label, bool value) {
    return IfChanged(value, Gui::Toggle(value, label));
}

std::optional<int32_t> DebugFields::DrawIntArrowField(std::string_view label, int32_t value) {
    constexpr float ArrowWidth = 22, NumberWidth = 30, LabelWidth = 118;
    Gui::Row row;
    Gui::Label(label, {.Width = LabelWidth, .Style = "small"});
    bool isLess = Gui::Button("-", Wide(ArrowWidth));
    std::string typed = Gui::TextField(std::to_string(value), {.Width = NumberWidth, .Style = "intValueField"});
    bool isMore = Gui::Button("+", Wide(ArrowWidth));
    if (!isLess && !isMore)
        return IfChanged(value, Text::ToInt(typed).value_or(value));
    int64_t next = int64_t{value} + (isMore ? 1 : -1);
    return next < 0 || next > INT32_MAX ? std::nullopt : std::optional(static_cast<int32_t>(next));
}

bool DebugFields::DrawSwitchButton(bool isOn, std::string_view textWhileOn, std::string_view textWhileOff) {
    Colour before = Gui::BackgroundTint();
    Gui::SetBackgroundTint(isOn ? Colour{2, 0.4f, 0.4f, 1} : Colour{0.5f, 1.6f, 0.8f, 1});
    bool isPressed = Gui::Button(isOn ? textWhileOn : textWhileOff);
    Gui::SetBackgroundTint(before);
    return isPressed;
}

void DebugFields::DrawSplitter() {
    Gui::Box("", {.Height = 2, .Style = "separator"});
}

std::optional<int32_t> DropdownButton::Draw(std::string_view text, const std::vector<std::string>& list,
                                            int32_t selected) {
    Gui::Column column;
    if (!DebugFields::DrawFoldoutButton(text, _showList))
        return std::nullopt;
    std::optional<int32_t> chosen;
    {
        Gui::Scroll scroll(_scrollPos, {.Height = 150});
        chosen = IfChanged(selected, Gui::SelectionGrid(selected, list, 1));
    }
    DebugFields::DrawSplitter();
    return chosen;
}
