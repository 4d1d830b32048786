#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// Cards that are sold or given together. The backend delivers by the same keys.
struct FixedCollection {
    struct Line {
        std::string_view CardName;
        int32_t Copies;
    };

    std::string_view Key;
    std::span<const Line> Cards;
    bool IsPremium = false;

    static std::span<const FixedCollection> All();
    // None for an unknown key.
    static const FixedCollection* Find(std::string_view key);
};
