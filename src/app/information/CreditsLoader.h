#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/information/CreditsWin.h"
#include "base/Json.h"

struct CreditsEntry {
    DESCRIBED(CreditsEntry)

    // Group and title may be empty.
    std::string Group;
    std::string Title;
    std::string Name;

    std::string ToString() const { return "Group:" + Group + ", Title:" + Title + ", Name: " + Name; }
};

// Reads the credits that ship with the client, and puts headings where a group or title begins.
namespace CreditsLoader {

using Lines = std::vector<CreditsWin::LineDisplayData>;

// No lines when a file is missing or damaged.
Routine LoadCreditsForDisplay(std::shared_ptr<Lines> outCreditsDisplayData);
Lines Arrange(const std::vector<CreditsEntry>& entries);

template <class T>
std::optional<T> LoadJSONString(std::string_view json) {
    try {
        return Json::Read<std::optional<T>>(json);
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

}  // namespace CreditsLoader
