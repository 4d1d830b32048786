/*
 * Opens the splash window with the real texts and checks that tips change by themselves, that a
 * download message takes their place, and that random tips are spread evenly enough.
 */
#include "app/SplashWin.h"

#include <algorithm>
#include <map>

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"
#include "tests/support/ui/TestTexts.h"

TEST(SplashWin, ShowsTipsThatThereAre) {
    TestClient client;
    LoadTexts();
    auto splash = client.Open<SplashWin>();
    client.Step();
    std::string first = client.TextOf(splash, "_tipsLbl");
    EXPECT_FALSE(first.empty());
    EXPECT_EQ(client.TextOf(splash, "_copyrightLbl"), "All rights reserved.");
    EXPECT_TRUE(client.RunUntil([&] { return client.TextOf(splash, "_tipsLbl") != first; }));

    splash->SetDownloadMessage("Downloading ", 3, 12);
    client.Run(6);
    EXPECT_EQ(client.TextOf(splash, "_tipsLbl"), "Downloading 3/12");
}

TEST(SplashWin, NoTipComesMuchMoreOftenThanTheOthers) {
    TestClient client;
    LoadTexts();
    auto splash = client.Open<SplashWin>();
    constexpr int Draws = 2000;
    std::map<std::string, int> counts;
    for (int i = 0; i < Draws; i++)
        counts[splash->GetRandomTip()]++;
    const auto most = std::ranges::max_element(counts, {}, [](const auto& entry) { return entry.second; });
    // Each tip must stay below 200 of the 2000 draws. Ten tips could reach only 1990 that way, so
    // this also demands at least eleven.
    EXPECT_LT(most->second, Draws / 10) << most->first;
}
