#include <gtest/gtest.h>

#include "assets/AssetCatalog.h"
#include "assets/BundlePlatform.h"
#include "base/Files.h"
#include "engine/device/Device.h"
#include "services/core/HigherFloors.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/FakeHttp.h"

namespace {

using Stats = AssetCatalog::BundleDownloadStats;

// A phone whose player speaks German. What players meet first is "first", and a voice.
class ContentDownloadsTest : public testing::Test {
protected:
    ContentDownloadsTest() {
        Device::SetPlatform(PlatformKind::Mobile);
        HigherFloors::GetCurrentLanguage = [] { return std::optional(LocalizedLanguage::de_DE); };
        HigherFloors::SetMinimumAssetsInstalled = [](bool areInstalled) { *hasOnlyMinimum = areInstalled; };
        HigherFloors::ShowMessage = [](const std::string& title, const std::string& text) {
            *message = title + " " + text;
        };

        content.Write("texts/PreloadTable.json", R"({"_entries": [{"assetName": "pack/first/words.json"},
            {"assetName": "pack/voice/en_us/hello [en_us].json"}, {"assetName": "pack/videos/first.mp4"},
            {"assetName": "pack/gone.json"}]})");
        for (std::string name : {"First", "Later", "Voice/de_DE", "Voice/fr_FR"})
            content.Write("Pack/" + name + "/Words.json", name);
        content.Write("Pack/Voice/de_DE/Hello [de_DE].json", "Hallo");
        for (int i = 0; i < 21; i++)
            content.Write("Pack/Many" + std::to_string(i) + "/Words.json", "many");
        for (std::string name : {"First", "A", "B", "C", "D", "E", "F"})
            content.Write("Pack/Videos/" + name + ".mp4", "film " + name);
        Serve();
        client.Add<AssetCatalog>();
    }
    ~ContentDownloadsTest() override {
        HigherFloors::GetCurrentLanguage = language;
        HigherFloors::SetMinimumAssetsInstalled = setMinimum;
        HigherFloors::ShowMessage = show;
    }

    void Serve() {
        content.Pack();
        for (const std::string& file : Files::List(content.ServedFolder()))
            http.Answer("GET", file.substr(content.ServedFolder().size()), {.File = file});
    }
    void Finish(Routine routine) {
        auto running = AssetCatalog::Instance()->StartRoutine(std::move(routine));
        EXPECT_TRUE(client.RunUntil([&] { return !running.IsRunning(); }));
    }
    void Start() { Finish(AssetCatalog::Instance()->Initialize("http://content")); }

    TestBundles content;
    TestClient client;
    FakeHttp http;

    static ClassWide<bool> hasOnlyMinimum;
    static ClassWide<std::string> message;

private:
    decltype(HigherFloors::GetCurrentLanguage) language = HigherFloors::GetCurrentLanguage;
    decltype(HigherFloors::SetMinimumAssetsInstalled) setMinimum = HigherFloors::SetMinimumAssetsInstalled;
    decltype(HigherFloors::ShowMessage) show = HigherFloors::ShowMessage;
};
ClassWide<bool> ContentDownloadsTest::hasOnlyMinimum;
ClassWide<std::string> ContentDownloadsTest::message;

TEST_F(ContentDownloadsTest, WhatPlayersMeetFirstComesFirst) {
    EXPECT_TRUE(AssetCatalog::IsFirstRun());
    Start();
    EXPECT_GT(Stats::GetTotalDownloadSizeInMB(), Stats::GetMinimumDownloadSizeInMB());
    EXPECT_GT(Stats::GetMinimumDownloadSizeInMB(), 0);
    EXPECT_FALSE(AssetBundleManager::HasDownloadingStarted());

    Finish(AssetCatalog::Instance()->BeginPreload(false, true));
    EXPECT_TRUE(AssetCatalog::PreLoadComplete());
    EXPECT_FALSE(AssetCatalog::FullLoadComplete());
    EXPECT_EQ(http.RequestsTo("/android/pack/first.bundle").size(), 1u);
    EXPECT_EQ(http.RequestsTo("/android/pack/voice/de_de.bundle").size(), 1u);
    EXPECT_TRUE(http.RequestsTo("/android/pack/later.bundle").empty());
    EXPECT_FALSE(AssetCatalog::IsFirstRun());

    Finish(AssetCatalog::Instance()->WaitOnBackgroundDownload());
    EXPECT_TRUE(AssetCatalog::FullLoadComplete());
    EXPECT_EQ(AssetCatalog::RemainingDownloads(), 0);
    EXPECT_EQ(http.RequestsTo("/android/pack/later.bundle").size(), 1u);
    EXPECT_TRUE(http.RequestsTo("/android/pack/voice/fr_fr.bundle").empty());

    size_t before = http.Requests.size();
    Start();
    EXPECT_EQ(Stats::GetTotalDownloadSizeInMB(), 0);
    Finish(AssetCatalog::Instance()->BeginPreload(true, true));
    // The lists themselves: of versions and of bundles.
    EXPECT_EQ(http.Requests.size() - before, 2u);
    // The French voice was never there.
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

}  // namespace
