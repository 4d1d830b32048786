#include <gtest/gtest.h>

#include "base/FixedDate.h"

// Each test begins with the machine's clock, wherever the one before it has left that.
class OwnClock : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { DateTime::ReturnToMachineClock(); }
};

static const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new OwnClock);
    return true;
}();
