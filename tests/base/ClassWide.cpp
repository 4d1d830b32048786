/*
 * Checks that one ResetAll brings back every ClassWide value, whether it starts from a given
 * value, from nothing or from a function.
 */
#include "base/ClassWide.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

ClassWide<int> lastTab{2};
ClassWide<std::vector<std::string>> shown;
ClassWide<std::string> title{[] { return std::string("none"); }};

TEST(ClassWide, AllValuesGoBackToTheirStart) {
    *lastTab = 5;
    shown->push_back("a");
    *title = "Deck";
    ClassWideBase::ResetAll();
    EXPECT_EQ(*lastTab, 2);
    EXPECT_TRUE(shown->empty());
    EXPECT_EQ(*title, "none");
}

}  // namespace
