#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The two letters that stand for a card in deck codes, by its number. Empty when there are none left.
inline std::string ExportCodeOf(int32_t index) {
    constexpr std::string_view Letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    constexpr int32_t Count = Letters.size();
    if (index < 0 || index >= Count * Count)
        return {};
    return {Letters[static_cast<size_t>(index / Count)], Letters[static_cast<size_t>(index % Count)]};
}
