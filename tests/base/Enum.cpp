/*
 * Checks that the ENUM macros give names and values that agree with the compiler's own numbering,
 * in both directions.
 */
#include "base/Enum.h"

#include <gtest/gtest.h>

namespace {

// Members without a value go on from the one before: Deck is 11, Exile is -1, and Count is 12
// because Pile repeats Deck's 11.
ENUM(Zone, int32_t, None, Hand = 10, Deck, Grave = -2, Exile, Top = 0x1F, Pile = Deck, Count);
// Last uses the highest of 64 bits, which a signed value on the way would turn negative.
ENUM(Keys, uint64_t, None, Left = 1 << 0, Right = 1 << 1, Both = Left | Right, Last = 1ull << 63);

struct Lane {
    NESTED_ENUM(Side, uint8_t, Mine, Theirs);
};

}  // namespace

TEST(Enum, KnowsTheValuesThatTheCompilerGives) {
    struct {
        const char* Name;
        Zone Value;
    } cases[] = {{"None", Zone::None},   {"Hand", Zone::Hand}, {"Deck", Zone::Deck}, {"Grave", Zone::Grave},
                 {"Exile", Zone::Exile}, {"Top", Zone::Top},   {"Pile", Zone::Pile}, {"Count", Zone::Count}};
    for (auto& [name, value] : cases)
        EXPECT_EQ(ParseEnum<Zone>(name), value) << name;
    EXPECT_EQ(ParseEnum<Keys>("Both"), Keys::Both);
    EXPECT_EQ(ParseEnum<Keys>("Last"), Keys::Last);
    EXPECT_EQ(ParseEnum<Lane::Side>("Theirs"), Lane::Side::Theirs);
}

TEST(Enum, NamesMembersAndPrintsOtherNumbers) {
    EXPECT_EQ(ToString(Zone::Grave), "Grave");
    EXPECT_EQ(ToString(Zone::Pile), "Deck");  // the first of two with one value
    EXPECT_EQ(ToString(static_cast<Zone>(99)), "99");
    EXPECT_EQ(ToString(Keys::Last), "Last");
    EXPECT_EQ(ToString(Lane::Side::Mine), "Mine");
}

TEST(Enum, IgnoresCaseOnlyWhenAsked) {
    EXPECT_EQ(ParseEnum<Zone>("hand"), std::nullopt);
    EXPECT_EQ(ParseEnum<Zone>("hAND", true), Zone::Hand);
    // Ignoring case does not allow a shortened name; the whole word must match.
    EXPECT_EQ(ParseEnum<Zone>("Han", true), std::nullopt);
    EXPECT_EQ(ParseEnum<Zone>(""), std::nullopt);
}
