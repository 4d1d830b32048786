#pragma once

#include <algorithm>
#include <ostream>
#include <string>
#include <string_view>
#include <utility>

#include <gtest/gtest.h>

#include "tests/support/app/TestGame.h"

struct ScreenSize {
    const char* Name;
    bool IsPhone;
    std::pair<int, int> Size;

    GameOptions Options() const { return {.IsPhone = IsPhone, .Size = Size}; }
    friend std::ostream& operator<<(std::ostream& out, const ScreenSize& size) { return out << size.Name; }
};

// What every screen must fit: 4:3, 16:9 and the longest phones with 21:9, under a mouse and under a finger.
constexpr ScreenSize ScreenSizes[] = {
    {"SquareDesktop", false, {1024, 768}}, {"Desktop", false, {1280, 720}},   {"WideDesktop", false, {2340, 1080}},
    {"Tablet", true, {2048, 1536}},        {"SmallPhone", true, {1334, 750}}, {"Phone", true, {2520, 1080}},
};

constexpr const ScreenSize& SizeNamed(std::string_view name) {
    return *std::ranges::find(ScreenSizes, name, &ScreenSize::Name);
}

// A test that runs once on each of them, with `GetParam().Options()`:
//
//     class Shelf : public EverySize {};
//     TEST_P(Shelf, HasRoomForAllPacks) { TestGame game(GetParam().Options()); ... }
//     ON_EVERY_SIZE(Shelf);
using EverySize = testing::TestWithParam<ScreenSize>;
#define ON_EVERY_SIZE(suite)                                          \
    INSTANTIATE_TEST_SUITE_P(, suite, testing::ValuesIn(ScreenSizes), \
                             [](const auto& info) { return std::string(info.param.Name); })
