/*
 * Checks that CurrencyCounterWin counts by elapsed time and not by frames: the label still reads 0
 * after 0.6 seconds and 250 one second later, at 60, 15 and 5 frames a second.
 */
#include "store/rewards/CurrencyCounterWin.h"

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

TEST(CurrencyCounter, CountsAsFastWhenFramesAreLong) {
    TestContent content;
    content.Write("templates/CurrencyCounterWin.yaml", R"(
CurrencyCounterWin:
  components: {CurrencyCounterWin: {}}
  children: {_countLabel: {components: {Label: {}}}}
)");
    for (int framesASecond : {60, 15, 5}) {
        TestClient client;
        auto counter = client.Open<CurrencyCounterWin>();
        counter->SetData(250);
        // It begins to count after 0.7 seconds.
        client.Step(0.6);
        EXPECT_EQ(client.TextOf(counter, "_countLabel"), "0");
        // These steps add up to one second: at 5 frames, five steps of 0.2 end at 1.6.
        for (int frame = 0; frame < framesASecond; frame++)
            client.Step(1.0 / framesASecond);
        EXPECT_EQ(client.TextOf(counter, "_countLabel"), "250") << framesASecond;
    }
}
