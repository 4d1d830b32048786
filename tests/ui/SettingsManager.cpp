/*
 * Checks how the settings manager carries the player's choices to the screen, sound, input and
 * quick play, and how scenes follow the chosen quality. Settings that should hold from the start
 * are written to the preferences before the manager is added, as it reads them when it starts.
 * Later changes go through its setters, and a test then applies or saves them and reads back the
 * engine's state or the store. Quick play also asks the services, which answer here from a fake
 * connection. The last tests pick a quality for a device and switch parts of a scene by it.
 */
#include "ui/settings/SettingsManager.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/draw/QualityLevels.h"
#include "engine/input/InputEvents.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/sound/Sounds.h"
#include "services/core/AccountWide.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/Events.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/ui/TestGamepad.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/display/ShadowDisabler.h"
#include "ui/settings/Scalability.h"
#include "ui/settings/ScalabilityUtils.h"

namespace {

using Quality = SettingsData::VideoQuality;

// Dereferences the instance, so a test must add a SettingsManager to its client before calling
// this.
SettingsManager& Manager() {
    return *SettingsManager::Instance();
}

}  // namespace

TEST(SettingsManager, WhatWasSavedHoldsFromTheStart) {
    TestClient client;
    SettingsData saved;
    saved.ResolutionX = 1600;
    saved.ResolutionY = 900;
    saved.IsFullScreen = false;
    saved.Quality = Quality::Low;
    saved.MasterVolume = 0.5f;
    saved.MusicVolume = 0.25f;
    saved.WriteToPrefs();

    client.Add<SettingsManager>();
    client.Run(0.1);
    EXPECT_EQ(Screen::Width(), 1600);
    EXPECT_FALSE(Screen::IsFullScreen());
    EXPECT_EQ(QualityLevels::CurrentLevel().Name, "Low");
    EXPECT_FLOAT_EQ(Sounds::Master().Volume, 0.5f);
    // The master volume is already multiplied in: 0.25 * 0.5 = 0.125.
    EXPECT_FLOAT_EQ(Sounds::Music().Volume, 0.125f);
}

TEST(SettingsManager, SoundStopsInTheBackgroundUnlessThePlayerWantsIt) {
    TestClient client;
    auto manager = client.Add<SettingsManager>();
    client.Run(0.1);
    // A pause silences both channels, and resuming must bring the sound back without any setting
    // being touched.
    Engine::SetPaused(true);
    EXPECT_EQ(Sounds::MasterGain(), 0);
    EXPECT_EQ(Sounds::MusicGain(), 0);
    Engine::SetPaused(false);
    EXPECT_GT(Sounds::MusicGain(), 0);

    // Another window lies in front, and the player has asked for sound all the same, or not.
    for (const bool plays : {false, true}) {
        // Set while the window still has the focus, so that losing it is what makes the
        // difference.
        manager->SetIsPlaySoundInBackground(plays);
        InputEvents::SetFocus(false);
        client.Run(0.1);
        EXPECT_EQ(Sounds::MasterGain() > 0, plays);
        EXPECT_EQ(Sounds::MusicGain() > 0, plays);
        InputEvents::SetFocus(true);
        client.Run(0.1);
        EXPECT_GT(Sounds::MasterGain(), 0);
    }
    // Muting the master takes the music with it, though the music itself isn't muted.
    manager->SetIsMasterVolumeMuted(true);
    EXPECT_EQ(Sounds::MusicGain(), 0);
}

TEST(SettingsManager, TheFullScreenHasTheSizeThatWasStored) {
    for (const bool isStored : {true, false}) {
        // Each round has its own client, so the size stored in the first can't reach the second,
        // where the screen keeps its full width of 2560.
        TestClient client({.Width = 2560, .Height = 1440});
        SettingsData saved;
        saved.ResolutionX = 1920;
        saved.ResolutionY = 1080;
        if (isStored)
            saved.WriteToPrefs();
        client.Add<SettingsManager>();
        // No step has run, so the manager must have set the screen while it was being added.
        EXPECT_TRUE(Screen::IsFullScreen());
        EXPECT_EQ(Screen::Width(), isStored ? 1920 : 2560);
    }
}

TEST(SettingsManager, ASizeThatWasAskedForIsNeverStored) {
    TestClient client({.Width = 1000, .Height = 700, .KeepsSize = true});
    SettingsData saved;
    // The stored settings ask for the full screen, which the size given at the start must override
    // without replacing them.
    saved.WriteToPrefs();
    client.Add<SettingsManager>();
    EXPECT_FALSE(Screen::IsFullScreen());
    EXPECT_EQ(Screen::Width(), 1000);
    // Another setting is changed and saved, which must not carry the current window into the store
    // along with it.
    Manager().SetMusicVolume(0.25f);
    Manager().SaveSettings();
    saved.LoadFromPrefs();
    EXPECT_FLOAT_EQ(saved.MusicVolume, 0.25f);
    EXPECT_TRUE(saved.IsFullScreen);

    // Choosing the full screen and going back again leaves the window as it was, so nothing counts
    // as modified.
    for (const bool isFullScreen : {true, false})
        Manager().SetIsFullScreen(isFullScreen);
    EXPECT_FALSE(Manager().AreVideoSettingsModified());
    Manager().FollowWindow();
    Manager().SaveSettings();
    saved.LoadFromPrefs();
    EXPECT_TRUE(saved.IsFullScreen) << "That choice was taken back.";

    // This choice stands when the settings are saved, so the size in use, 1000, is now stored as
    // well.
    Manager().SetIsFullScreen(true);
    Manager().SaveSettings();
    saved.LoadFromPrefs();
    EXPECT_EQ(saved.ResolutionX, 1000) << "The player has chosen that.";
}

TEST(SettingsManager, InputFollowsTheDeviceInUse) {
    TestClient client;
    client.Add<SettingsManager>();
    using enum SettingsManager::InputType;
    EXPECT_EQ(Manager().CurrentInputType(), Mouse);
    client.Touch(Vector2(10, 10), TouchPhase::Began);
    EXPECT_EQ(Manager().CurrentInputType(), Touch);
    // Tooltips show while the finger is down and no longer once it is lifted, although the input
    // type stays at touch.
    EXPECT_TRUE(Manager().CanShowTooltips());
    client.Touch(Vector2(10, 10), TouchPhase::Ended);
    client.Step();
    // Moving the mouse isn't enough to leave touch; only a pressed button is.
    client.MoveMouse(Vector2(20, 20));
    EXPECT_EQ(Manager().CurrentInputType(), Touch);
    EXPECT_FALSE(Manager().CanShowTooltips());
    client.PressMouse(Vector2(20, 20));
    EXPECT_EQ(Manager().CurrentInputType(), Mouse);

    TestGamepad gamepad(client);
    Manager().SetIsSwitchPrototypeTest(false);
    // The button stays down from here on, so the flag alone decides whether the gamepad is
    // noticed. Without the flag the mouse keeps the lead.
    gamepad.Hold(SDL_CONTROLLER_BUTTON_Y);
    client.ReleaseMouse(Vector2(20, 20));
    EXPECT_EQ(Manager().CurrentInputType(), Mouse);
    Manager().SetIsSwitchPrototypeTest(true);
    client.Step();
    EXPECT_EQ(Manager().CurrentInputType(), Gamepad);
    EXPECT_TRUE(Manager().UseGamepad());
    *SettingsManager::LetsGamepadsLead = false;
    EXPECT_FALSE(Manager().UseGamepad()) << "As in the client.";
}

TEST(SettingsManager, WhoPlaysWithAGamepadIsNotIdle) {
    TestClient client;
    FakeHttp http;
    client.Add<SettingsManager>();
    bool isDisconnected = false;
    // Set before the services start. It takes whatever arguments it is called with and only notes
    // that the connection was to end.
    ServicesManager::Handlers->Disconnect = [&](auto&&...) { isDisconnected = true; };
    client.Add<ServicesManager>()->Init(Make<ServicesSettings>());
    client.Step();
    TestGamepad gamepad(client);
    // An hour without a press ends the connection.
    client.SetClocksForward(3000);
    // Starts the hour anew. Otherwise 3000 + 3000 = 6000 seconds would exceed 3600.
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    client.SetClocksForward(3000);
    client.Step();
    EXPECT_FALSE(isDisconnected);
    // A press comes too late after the hour, and doesn't count in the background.
    InputEvents::SetFocus(false);
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    InputEvents::SetFocus(true);
    // The last press that counted is now 3000 + 601 = 3601 seconds back, one more than the hour.
    // The press in the background hasn't changed that.
    client.SetClocksForward(601);
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_TRUE(isDisconnected);
}

TEST(SettingsManager, QuickPlayFallsBackWhenTheChoiceIsGone) {
    TestClient client;
    client.Add<SettingsManager>();
    using enum SettingsData::PlayMode;
    using Practices = SettingsData::PracticeMode;
    // A mode falls back to Versus when what it depends on is absent: practice without a practice
    // mode, or an event or arena while no services report a run. Campaign holds with the ids given
    // below.
    constexpr struct {
        SettingsData::PlayMode Chosen;
        Practices Practice;
        SettingsData::VersusMode LastVersus;
        SettingsData::PlayMode Valid;
    } rows[] = {
        {Practice, Practices::Expert, SettingsData::VersusMode::None, Practice},
        {Practice, Practices::None, SettingsData::VersusMode::None, Versus},
        {Versus, Practices::None, SettingsData::VersusMode::Ranked, Versus},
        {Campaign, Practices::None, SettingsData::VersusMode::None, Campaign},
        {Challenge, Practices::None, SettingsData::VersusMode::None, Versus},
        {Event, Practices::None, SettingsData::VersusMode::None, Versus},
        {Arena, Practices::None, SettingsData::VersusMode::None, Versus},
    };
    constexpr int32_t CampaignId = 7, ActId = 8;
    for (const auto& row : rows) {
        Manager().SetVersusMode(row.LastVersus);
        Manager().SetQuickplayData(row.Chosen, row.Practice, {}, SettingsData::ArenaMode::Solo, CampaignId, ActId);
        EXPECT_EQ(Manager().GetValidQuickPlayMode(), row.Valid) << ToString(row.Chosen);
        // A fallback also leaves 0 as the account's campaign id, while a mode that remains valid
        // leaves the 7 that was set.
        EXPECT_EQ(Preferences::GetInt(AccountNotes::KeyOf("QuickplayCampaignId")),
                  row.Chosen == row.Valid ? CampaignId : 0);
    }
}

TEST(SettingsManager, QuickPlayGoesOnWithARun) {
    TestClient client;
    client.Add<SettingsManager>();
    client.Add<HTTPUtils>();
    FakeHttp http;
    // Both answers are set before the services ask. One reports an unfinished event run, the other
    // a single active arena of the versus kind.
    http.Answer("GET", "/events/fetch",
                {.Body = R"({"resultCode":0,"eventDescription":{"eventId":7,"hasIncompleteRun":true}})"});
    http.Answer("GET", "/arena/fetchActiveArenaInstances",
                {.Body = R"({"resultCode":0,"clientData":{"instances":[{"arenaType":"versus"}]}})"});
    auto services = client.Add<ServicesManager>();
    auto player = Make<AuthData>();
    player->token = "any";
    services->Events = client.Add<Events>();
    services->Events->SetEndpoints("http://any/events", player);
    services->Arena = client.Add<Arena>();
    services->Arena->SetEndpoints("http://any/arena", player);
    // Gives the services time to fetch their answers; until then no run is known.
    client.Run(1);

    using enum SettingsData::PlayMode;
    using Arenas = SettingsData::ArenaMode;
    auto validModeOf = [](SettingsData::PlayMode mode, Arenas arena) {
        constexpr int32_t NoCampaign = 0, NoAct = 0;
        Manager().SetQuickplayData(mode, {}, {}, arena, NoCampaign, NoAct);
        return Manager().GetValidQuickPlayMode();
    };
    EXPECT_EQ(validModeOf(Event, Arenas::None), Event);
    EXPECT_EQ(validModeOf(Arena, Arenas::Versus), Arena);
    // A run in another kind of arena doesn't help: only versus is active, so solo falls back.
    EXPECT_EQ(validModeOf(Arena, Arenas::Solo), Versus);
}

TEST(Scalability, GraphicsCardsHaveTheirLevel) {
    constexpr int Intel = 0x8086, Other = 0x10DE;
    // Intel chips go by their device number, not by memory: one with 64 megabytes gets Medium and
    // another with 4096 gets Low. Cards of other vendors go by memory, even with a device number
    // that Intel uses too. As 1023 still gives Medium, High begins above that and at 2048 at the
    // latest.
    constexpr struct {
        int Vendor, Device, Megabytes;
        Quality Recommended;
    } rows[] = {
        {Intel, 0x5912, 64, Quality::Medium},  {Intel, 0x1616, 4096, Quality::Low},
        {Intel, 0x0412, 64, Quality::VeryLow}, {Other, 0x5912, 2048, Quality::High},
        {Other, 1, 1023, Quality::Medium},     {Other, 1, 512, Quality::Low},
        {Other, 1, 256, Quality::VeryLow},
    };
    for (const auto& row : rows) {
        GraphicsDevice device{"", row.Vendor, row.Device, row.Megabytes, false};
        EXPECT_EQ(ScalabilityUtils::GetPCClassVideoQuality(device), row.Recommended) << row.Device;
    }
}

TEST(Scalability, PhonesHaveTheLevelOfTheirYear) {
    // From 2013 to 2016 each year brings one level more, and later phones stay at High. A year of
    // -1 is treated like an old phone.
    constexpr std::pair<int, Quality> rows[] = {{-1, Quality::VeryLow}, {2013, Quality::VeryLow},
                                                {2014, Quality::Low},   {2015, Quality::Medium},
                                                {2016, Quality::High},  {2020, Quality::High}};
    for (const auto& [year, recommended] : rows)
        EXPECT_EQ(ScalabilityUtils::GetAndroidVideoQuality(year), recommended) << year;
}

TEST(Scalability, ScenesFollowTheQuality) {
    TestClient client;
    TestContent content;
    content.Write("templates/Yard.yaml", R"(
Yard:
  components:
    Scalability:
      scalabilityEntries: [{mesh: Tree, drawRequirementLevel: Medium, highQualityMaterialLevel: Auto}]
  children:
    Tree: {components: {MeshRenderer: {}}}
    Shadow: {components: {MeshRenderer: {}, ShadowDisabler: {}}}
)");
    client.Add<SettingsManager>();
    auto yard = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Yard"));
    auto tree = yard->FindChild("Tree")->GetComponent<MeshRenderer>();
    auto shadow = yard->FindChild("Shadow")->GetComponent<MeshRenderer>();
    tree->SetSharedMaterial(Make<Material>("Board/Projected"));
    // Lets the components start before the quality changes, as the loop checks that a scene which
    // is already there follows.
    client.Step();
    for (Quality quality : {Quality::Low, Quality::Medium, Quality::High}) {
        Manager().SetQuality(quality);
        // No step follows, so the renderers must have changed by the time this returns.
        Manager().ApplySettings();
        // Relies on the order of the quality values, which rise from VeryLow to High.
        EXPECT_EQ(tree->IsEnabled(), quality >= Quality::Medium);
        EXPECT_EQ(tree->OwnMaterial()->IsKeywordOn("_HIGHQUALITY_ON"), quality == Quality::High);
        EXPECT_EQ(shadow->IsEnabled(), QualityLevels::CurrentLevel().HasShadows);
    }
    // The loop compares with the level's own flag and would pass if no level had shadows. This
    // makes sure that High has them.
    EXPECT_TRUE(shadow->IsEnabled());
}

TEST(Scalability, ParticlesStayAwayWhenTheirWindowComesBack) {
    TestClient client;
    TestContent content;
    content.Write("templates/Sparks.yaml", R"(
Sparks:
  components:
    ParticleSystem: {loops: true, effect: {bursts: {0: 5}, life: [9, 9]}}
    Scalability: {scalabilityEntries: [{particles: ., drawRequirementLevel: Low}]}
)");
    client.Add<SettingsManager>();
    for (Quality quality : {Quality::VeryLow, Quality::Low}) {
        Manager().SetQuality(quality);
        Manager().ApplySettings();
        // Copied after the quality has been applied, so the sparks meet it on their first start.
        auto sparks = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Sparks"));
        // The burst comes at time 0 and its particles live for 9 seconds, so after 0.2 seconds a
        // count of zero means that they were held back. The second visit checks the same after the
        // object has been off and on, when a looping system could start by itself.
        for (int visit = 0; visit < 2; visit++) {
            client.Run(0.2);
            EXPECT_EQ(sparks->GetComponent<ParticleSystem>()->ParticleCount() > 0, quality == Quality::Low) << visit;
            sparks->SetActive(false);
            sparks->SetActive(true);
        }
    }
}
