/*
 * Checks that zero is the one invalid id, that negative ids count as valid, and that a lane
 * identifier is valid without a player.
 */
#include "config/match/MatchIds.h"

#include <gtest/gtest.h>

#include <unordered_set>

TEST(MatchIds, OnlyZeroIsInvalid) {
    EXPECT_FALSE(CardNetUid(0).IsValid());
    EXPECT_TRUE(CardNetUid(-3).IsValid());
    EXPECT_EQ(ToString(PlayerUniqueId(-3)), "-3");
    EXPECT_TRUE((std::unordered_set<CardInstanceId>{CardInstanceId(5)}.contains(CardInstanceId(5))));
    // Ids of different kinds must not compare, so mixing them up fails at compile time.
    static_assert(!std::equality_comparable_with<CardNetUid, CardInstanceId>);
}

TEST(MatchIds, LaneNeedsOnlyAZone) {
    EXPECT_FALSE(LaneIdentifier::GetInvalid().IsValid());
    EXPECT_EQ(LaneIdentifier::GetInvalid().LaneIndex, -1);
    EXPECT_TRUE((LaneIdentifier{GameZoneName::Hand, PlayerUniqueId::GetInvalid(), 0}.IsValid()));
}
