/*
 * Pins the hashes of fixed texts, since changed ones would no longer match stored keys.
 */
#include "base/MurmurHash3.h"

#include <sstream>

#include <gtest/gtest.h>

TEST(MurmurHash3, GivesTheKeysThatContentStores) {
    EXPECT_EQ(MurmurHash3::Hash(""), -346237302);
    EXPECT_EQ(MurmurHash3::Hash("abc"), -2031728091);
    EXPECT_EQ(MurmurHash3::Hash("Out of Cards"), -774249905);
    EXPECT_EQ(MurmurHash3::Hash("gold"), 370048465);
    EXPECT_EQ(MurmurHash3::Hash("event_tickets"), -932913302);

    std::istringstream stream("xabc");
    // Hashing starts where the stream stands, here behind the x.
    stream.get();
    EXPECT_EQ(MurmurHash3::Hash(stream), -2031728091);
}
