#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Enum.h"
#include "base/Format.h"
#include "engine/gui/Gui.h"

// What the testers' windows are made of, besides the plain controls. Controls are told apart by their order, so those
// that come and go stand in a column of their own.
namespace ToolControls {

inline constexpr Gui::Options Boxed{.Style = "box"};
// Takes the answer to a request whose effect shows in what the services keep.
inline constexpr auto Ignored = [](auto&&...) {};

constexpr Gui::Options Wide(float width) {
    return {.Width = width};
}

// Stretches a window of this size over the screen.
void FitToScreen(float width, float height);

template <class... Values>
void Line(std::string_view pattern, const Values&... values) {
    Gui::Label(Format(pattern, values...));
}
template <class... Values>
void Cell(float width, std::string_view pattern, const Values&... values) {
    Gui::Label(Format(pattern, values...), Wide(width));
}
// In letters of even width, for padded columns.
void Columns(std::string_view text, float width = 0);
void ErrorLine(std::string_view text);
void NameRow(std::string_view name, const FormatArgument& value);
void CentredTitle(std::string_view title, const Gui::Options& options = {}, float width = 0);

bool ButtonIf(bool isEnabled, std::string_view text, float width = 0);
void TextRow(std::string_view caption, std::string& text);

template <DescribedEnum E>
std::vector<std::string> NamesOf() {
    std::vector<std::string> names;
    for (const EnumInfo::Member& member : DescribeEnum(E()).Members())
        names.emplace_back(member.Name);
    return names;
}

// All members of an enumeration but a closing `Count`.
template <DescribedEnum E>
std::vector<E> MembersOf() {
    std::vector<E> members;
    for (const EnumInfo::Member& member : DescribeEnum(E()).Members()) {
        if (member.Name != "Count")
            members.push_back(static_cast<E>(member.Value));
    }
    return members;
}

// Each value by the pattern, as in "{0}, ".
template <class Values>
std::string FormatEach(std::string_view pattern, const Values& values) {
    std::string text;
    for (const auto& value : values)
        text += Format(pattern, value);
    return text;
}

template <class Values>
std::string Joined(const Values& values, std::string_view separator = ", ") {
    std::string text;
    for (const auto& value : values)
        text += Format("{0}{1}", text.empty() ? "" : separator, value);
    return text;
}

}  // namespace ToolControls
