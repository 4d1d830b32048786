/*
 * Checks that a resource's number follows from its name, and that refreshing after the name is
 * cleared makes it invalid.
 */
#include "config/ResourceIds.h"

#include <gtest/gtest.h>

TEST(ResourceIds, IdFollowsTheName) {
    EXPECT_EQ(ToString(UniqueResourceId::FromName("abc")), "abc: -2031728091, Placeholder");
    EXPECT_EQ(ToString(UniqueResourceId::GetInvalid()), ": 0, Placeholder");

    auto id = UniqueResourceId::FromName("abc");
    id.UniqueName.clear();
    id.RefreshId();
    EXPECT_TRUE(id.IsInvalid());
}
