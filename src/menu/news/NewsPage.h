#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Picks the newest entries out of the publisher's web page, which is not trusted.
namespace NewsPage {

struct Entry {
    // Plain texts.
    std::string Title;
    std::string Description;
    // Begins with one "/", so that it cannot lead to another host.
    std::string Path;
    // Month and day count from 1.
    int Month = 0;
    int Day = 0;
};

// One for each slot; none, with a warning, where the page has nothing usable. `culture` is that of the dates: "de-DE".
std::vector<std::optional<Entry>> Read(std::string_view html, const std::string& culture, size_t slots);

}  // namespace NewsPage
