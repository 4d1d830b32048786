#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Names one version of a bundle. All zero means none.
struct ContentHash {
    std::array<uint8_t, 16> Bytes{};

    static ContentHash Of(std::string_view content);
    // 32 hexadecimal digits.
    static std::optional<ContentHash> Parse(std::string_view text);
    std::string ToText() const;
    bool IsNone() const { return *this == ContentHash(); }

    friend auto operator<=>(const ContentHash&, const ContentHash&) = default;
};
