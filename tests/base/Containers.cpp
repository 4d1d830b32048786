/*
 * Tests the containers and pointers that other code builds on: a sort that keeps equals in order,
 * a map that remembers insertion, and a pointer that counts uses inside the record itself.
 */
#include <random>

#include <gtest/gtest.h>

#include "base/OrderedMap.h"
#include "base/Ptr.h"
#include "base/StableSort.h"
#include "tests/base/ExampleRecords.h"

TEST(StableSort, KeepsTheOrderOfEquals) {
    std::mt19937 random(1);
    for (size_t size : {0, 1, 2, 3, 7, 8, 9, 100}) {
        std::vector<std::pair<int, int>> list(size);
        // Five possible keys give many equals, and the second number is the starting place.
        // Sorting whole pairs therefore yields exactly the stable order to compare with.
        for (size_t i = 0; i < size; i++)
            list[i] = {static_cast<int>(random() % 5), static_cast<int>(i)};
        auto expected = list;
        std::ranges::sort(expected);
        StableSort(list, [](auto& a, auto& b) { return a.first < b.first; });
        EXPECT_EQ(list, expected);
    }
}

TEST(StableSort, LosesNothingWithOddOrFailingComparisons) {
    std::vector<std::string> cards{"wolf", "bear", "fox", "owl", "elk"};
    auto sorted = cards;
    std::mt19937 random(1);
    // Such answers contradict each other, which the standard sorts do not allow. Here the order
    // may be anything, but no card may be lost or doubled.
    StableSort(sorted, [&](auto&, auto&) { return random() % 2 == 0; });
    EXPECT_TRUE(std::ranges::is_permutation(sorted, cards));

    auto untouched = cards;
    // The seventh comparison throws in the middle of the sort, and the list must then be as it was
    // before.
    int comparisonsLeft = 6;
    auto failing = [&](auto& a, auto& b) { return comparisonsLeft-- > 0 ? a < b : throw std::runtime_error("gone"); };
    EXPECT_THROW(StableSort(untouched, failing), std::runtime_error);
    EXPECT_EQ(untouched, cards);
}

TEST(OrderedMap, IsWalkedInOrderOfInsertion) {
    OrderedMap<std::string, int> map;
    map["wolf"] = 1;
    map["bear"] = 2;
    map["fox"] = 3;
    // A new value for a known key keeps its place, so wolf stays first; bear, erased and added
    // again, goes to the end.
    map["wolf"] = 4;
    EXPECT_TRUE(map.erase("bear"));
    EXPECT_FALSE(map.erase("bear"));
    map["bear"] = 5;
    std::vector<std::pair<std::string, int>> entries(map.begin(), map.end());
    EXPECT_EQ(entries, (std::vector<std::pair<std::string, int>>{{"wolf", 4}, {"fox", 3}, {"bear", 5}}));
    EXPECT_EQ(*map.Find("bear"), 5);
    EXPECT_EQ(map.Find("owl"), nullptr);
}

TEST(Ptr, DeletesARecordWithTheLastUse) {
    struct Candle : Record {
        explicit Candle(bool& isOut) : IsOut(isOut) {}
        ~Candle() override { IsOut = true; }
        bool& IsOut;
    };
    bool isOut = false;
    Ptr<Candle> candle = Make<Candle>(isOut);
    Ptr<Record> other = candle;
    candle = nullptr;
    EXPECT_FALSE(isOut);
    other = nullptr;
    EXPECT_TRUE(isOut);
}

TEST(Ptr, SharesARecord) {
    using namespace Examples;
    auto damage = Make<Effects::Damage>();
    std::vector<Ptr<Effect>> holders(3, damage);
    // Three holders and the variable itself make four.
    EXPECT_EQ(damage->Uses(), 4);
    EXPECT_EQ(holders[0].As<Effects::Damage>(), damage);
    EXPECT_FALSE(holders[0].As<Effects::Chain>());
    holders.clear();
    EXPECT_EQ(damage->Uses(), 1);

    // The count belongs to each object and is not copied with the fields, so the copy starts at 1.
    auto copy = Make<Effects::Damage>(*damage);
    EXPECT_EQ(copy->Uses(), 1);
    damage = nullptr;
    EXPECT_THROW(damage->Strength(), MissingReference);
}
