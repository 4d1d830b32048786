/*
 * Checks how settings travel between a SettingsData object, the preferences and the next start of
 * the client. The tests change values, write them and read them into a fresh object, so that
 * nothing left in memory can pass for a stored value. They also cover values kept for each
 * account, qualities stored by an earlier version, and single settings that load and save
 * themselves.
 */
#include "ui/settings/SettingsData.h"

#include <gtest/gtest.h>

#include "base/Preferences.h"
#include "services/core/AccountWide.h"
#include "tests/support/engine/TestClient.h"
#include "ui/settings/UserSetting.h"

namespace {

// What the next start of the client finds.
SettingsData Restart() {
    // Saving must come first, as the reload takes the preferences from the store again.
    Preferences::SaveNow();
    Preferences::Reload();
    SettingsData settings;
    settings.LoadFromPrefs();
    return settings;
}

}  // namespace

TEST(SettingsData, TheFirstStartHasDefaults) {
    TestClient client;
    SettingsData settings = Restart();
    EXPECT_EQ(settings.ResolutionX, 1280);
    EXPECT_EQ(settings.ResolutionY, 720);
    EXPECT_EQ(settings.Quality, SettingsData::VideoQuality::Auto);
    EXPECT_FLOAT_EQ(settings.MusicVolume, 0.5f);
    EXPECT_EQ(settings._quickplayMode, SettingsData::PlayMode::Versus);
}

TEST(SettingsData, SettingsAreSavedTogetherOrOnTheirOwn) {
    TestClient client;
    SettingsData settings = Restart();
    settings.ResolutionX = 1600;
    settings.MasterVolume = 0.25f;
    settings.IsFullScreen = false;
    settings.CurrentLanguage = LocalizedLanguage::pl_PL;
    settings._playMode = SettingsData::PlayMode::Arena;
    settings._dontShowRegistrationWarningPrompt = true;

    // Without a list this leaves out settings such as the play mode, which is written only when it
    // is named.
    settings.WriteToPrefs();
    SettingsData next = Restart();
    EXPECT_EQ(next.ResolutionX, 1600);
    EXPECT_FLOAT_EQ(next.MasterVolume, 0.25f);
    EXPECT_FALSE(next.IsFullScreen);
    EXPECT_EQ(next.CurrentLanguage, LocalizedLanguage::pl_PL);
    EXPECT_EQ(next._playMode, SettingsData::PlayMode::Practice) << "Saved on its own only.";
    EXPECT_EQ(Preferences::GetInt("Screenmanager Resolution Width"), 1600);

    using enum SettingsData::Setting;
    settings.WriteToPrefs({PlayMode, DontShowRegistrationWarningPrompt});
    next = Restart();
    EXPECT_EQ(next._playMode, SettingsData::PlayMode::Arena);
    EXPECT_TRUE(next._dontShowRegistrationWarningPrompt);
}

TEST(SettingsData, WhatTheDeviceKeptOnceIsOfTheFirstAccountOnly) {
    TestClient client;
    // Stored under the plain key, without an account. The first account to load takes the 7 over
    // and keeps it, so the order of the sign-ons below matters.
    Preferences::SetInt("QuickplayCampaignId", 7);
    auto signOn = [](const char* who) {
        // The account must be open before its settings are loaded.
        AccountNotes::Open(who);
        SettingsData settings;
        settings.LoadOfAccount();
        return settings._quickplayCampaignId;
    };
    EXPECT_EQ(signOn("mia"), 7);
    EXPECT_EQ(signOn("tom"), 0);
    EXPECT_EQ(signOn("mia"), 7);
}

TEST(SettingsData, OnlyAStoredQualityOfTheFirstVersionMovesUp) {
    using enum SettingsData::VideoQuality;
    // A stored 2 means High in version 1 but Medium in version 2. A value out of range ends as
    // Auto, and -1 stands for no stored quality.
    constexpr struct {
        int32_t Version, Stored;
        SettingsData::VideoQuality Loaded;
    } rows[] = {{1, 2, High}, {1, -1, Auto}, {1, 4, Auto}, {2, 2, Medium}, {2, 9, Auto}};
    for (const auto& row : rows) {
        // A new client for each row, so that the row without a quality doesn't find the one
        // before.
        TestClient client;
        Preferences::SetInt("SettingsVersion", row.Version);
        if (row.Stored >= 0)
            Preferences::SetInt("Quality", row.Stored);
        SettingsData settings = Restart();
        EXPECT_EQ(settings.Quality, row.Loaded) << row.Version << " " << row.Stored;
        // Writing must also bring the stored version up to date, or the quality would move up
        // again at the next start.
        settings.WriteToPrefs();
        EXPECT_EQ(Restart().Quality, row.Loaded);
    }
}

TEST(UserSetting, KnowsItsKeyAndDefault) {
    TestClient client;
    UserSettingBool setting("ShowExpandedChat", true);
    // The default isn't there from construction; it arrives with the load, as nothing is stored.
    EXPECT_FALSE(setting);
    setting.LoadFromPrefs(2);
    EXPECT_TRUE(setting);

    setting.SetValue(false);
    EXPECT_FALSE(Preferences::Has("ShowExpandedChat"));
    // The copy keeps its own false while the original turns true, so writing it puts 0 over the
    // stored 1.
    auto copy = setting.Copy();
    setting.SetValue(true, /*autoSave=*/true);
    EXPECT_EQ(Preferences::GetInt("ShowExpandedChat"), 1);
    copy->WriteToPrefs();
    EXPECT_EQ(Preferences::GetInt("ShowExpandedChat"), 0);
}

TEST(UserSetting, OtherWaysIntoTheStoreReplaceTheUsualOnes) {
    TestClient client;
    int saves = 0;
    UserSettingInt setting("Speed", 1, [&] { saves++; }, [](int32_t version) { return version * 10; });
    // The loader gets the version and its result wins over the default of 1: 2 * 10 = 20.
    setting.LoadFromPrefs(2);
    EXPECT_EQ(setting, 20);
    setting.SetValue(5, /*autoSave=*/true);
    EXPECT_EQ(saves, 1);
    EXPECT_FALSE(Preferences::Has("Speed"));
}
