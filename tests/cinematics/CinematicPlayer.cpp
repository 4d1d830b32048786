/*
 * Tests CinematicPlayer by playing a small film with an end picture, a narration and one subtitle,
 * which are written, packed into bundles and loaded through a client with a local backend. The
 * fixture collects in story what the player tells its listeners, and reads from the backend which
 * film events were reported. A test usually calls Show, waits for "started", does something to the
 * film, its window or the application, and then compares these records. Both hold only what is new
 * since they were last taken.
 */
#include "cinematics/CinematicPlayer.h"

#include <map>

#include <gtest/gtest.h>

#include "assets/BundlePlatform.h"
#include "base/Files.h"
#include "config/GameManager.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/input/InputEvents.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/video/VideoPlayer.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/TestFilm.h"
#include "tests/support/engine/TestSound.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/ui/TestTexts.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/EscapableWindow.h"

namespace {

using Story = std::vector<std::string>;

class CinematicContent : public TestBundles {
public:
    CinematicContent() {
        // Built once for the whole run, because the fixture, and with it this content, is made
        // anew for every test.
        static const std::string film = FilmFile({{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}});
        Write("Common000/Videos/Intro.mp4", film);
        Write("Common000/Story/Intro.png", PictureFile());
        Write("sounds/Intro.wav", ToneFile(3));
        Write("templates/Common000/Videos/Audio/Prefabs/en_US/Intro Audio Loader [en_US].yaml",
              "Loader: {components: {SoundGroupLoader: {name: Intro, clip: Intro}}}");
        Write("templates/Common000/Audio/FxSfx/Prefabs/Constellation_Transition_Intro.yaml",
              "Loader: {components: {SoundGroupLoader: {name: Constellation_Transition_Intro, clip: Intro}}}");
        Pack();
        for (const char* real : {"GameConfiguration", "templates", "records", "materials", "theme.yaml", "pictures/UI",
                                 "sounds/UI", "Localization", "AppBase/Localization"})
            AddReal(real);
    }
};

class CinematicPlayerTest : public testing::Test {
protected:
    CinematicPlayerTest() {
        LoadTexts();
        content.StartCatalog(client);
        GameManager::Instance().Config = Make<GameConfiguration>();
        GameManager::Instance().Config->ContentPackData = {{.directory = "Common000", .packIndex = 0}};
        client.Add<SettingsManager>()->SetShowSubtitles(true);
        // A value unlike NeverSleep, by which tests see that the player puts the former timeout
        // back.
        Device::SetSleepTimeout(60);
        for (const char* path : {"animators", "pictures/effects", "pictures/Common000/MenuBackgrounds"})
            content.AddReal(path);
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), client.Canvas());

        data->ResourceId = UniqueResourceId::FromName("intro");
        // Differs in case from the file written above and has no extension; the player has to find
        // it all the same.
        data->VideoFile = "Common000/Videos/INTRO";
        data->EndImageFile = "Common000/Story/Intro";
        data->AudioFile = "Intro";
        // Due from 0.2 to 1.2 seconds, which the timed tests below count on.
        data->SubtitleEvents = {{0.2f, 1, {"speaker.old_oda"}, {"film.again"}}};

        player = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CinematicPlayer"), client.Canvas())
                     ->GetComponent<CinematicPlayer>();
        // The player is not active yet, so a search among active objects alone would miss its
        // VideoPlayer.
        video = player->Object().GetComponentInChildren<VideoPlayer>(Inactive::Include);
        player->OnPlaybackStarted.Add([this] { story.push_back("started"); });
        player->OnVideoError.Add([this] { story.push_back("error"); });
        player->OnVideoEnded.Add([this](int32_t id) {
            story.push_back(id == data->ResourceId.Id ? "ended" : "another ended");
            // Hides the player from within its own event, while it is still telling of its end.
            if (hidesAtEnd)
                player->Hide();
        });
    }

    void Show(bool ignoreVideo = false) {
        // Callers are windows; the player itself is inactive at first.
        auto caller = client.Add<CanvasScaler>("Caller");
        caller->StartRoutine(player->Initialize(data, {.IgnoreVideo = ignoreVideo}));
    }
    // Looks just at the last entry. If that is an old "started", it returns at once, so call
    // TakeStory before waiting for the same word again.
    bool RunUntilTold(const std::string& last) {
        return client.RunUntil([&] { return !story.empty() && story.back() == last; });
    }
    Story TakeStory() { return std::exchange(story, {}); }
    // What the backend has heard about films since the last call.
    Story TakeReports() {
        client.Run(1);
        Story events;
        for (const JsonValue& call : client.Calls(EndpointType::Analytics, "clientEvent")) {
            for (size_t i = 0; i < call["events"].Size(); i++) {
                auto event = static_cast<Analytics::EventType>(call["events"][i]["eventType"].AsInt());
                // Relies on the order of EventType: whatever is numbered below VideoStart is not
                // counted as a film event.
                if (event >= Analytics::EventType::VideoStart)
                    events.push_back(ToString(event) + " " + call["events"][i]["data"].AsText());
            }
        }
        // The calls are read from the beginning each time, so the events that were handed out
        // before are skipped by their count.
        Story fresh(events.begin() + std::ptrdiff_t(reportsTaken), events.end());
        reportsTaken = events.size();
        return fresh;
    }
    Ref<SceneObject> Find(std::string_view path) const { return player->Object().FindChild(path); }
    bool IsShown(std::string_view path) const { return Find(path)->IsActive(); }
    static bool IsLoadingWinShown() { return !LoadingScreenManager::Instance()->Requesters().empty(); }

    // Declared before client, so it is built first and destroyed last, and the content outlasts
    // the client that reads it.
    CinematicContent content;
    ClientWithBackend client;
    Ptr<CinematicData> data = Make<CinematicData>();
    Ref<CinematicPlayer> player;
    Ref<VideoPlayer> video;
    Story story;
    bool hidesAtEnd = false;
    size_t reportsTaken = 0;
};

}  // namespace

TEST_F(CinematicPlayerTest, WaitsForItsStartWhenItIsToldTo) {
    client.Add<CanvasScaler>("Caller")->StartRoutine(player->Initialize(data, {.StartPlaybackWhenReady = false}));
    // Ready and with the loading screen gone, the player must still tell nothing for a second;
    // only StartPlayback sets it going.
    ASSERT_TRUE(client.RunUntil([&] { return player->IsReady() && !IsLoadingWinShown(); }));
    client.Run(1);
    EXPECT_EQ(TakeStory(), Story{});
    player->StartPlayback();
    EXPECT_TRUE(RunUntilTold("started"));
}

TEST_F(CinematicPlayerTest, PlaysToItsEndAndIsSkippedInItsReplay) {
    client.SignOn();
    Show();
    EXPECT_TRUE(IsLoadingWinShown());
    ASSERT_TRUE(RunUntilTold("started"));
    EXPECT_EQ(TakeStory(), Story{"started"}) << "once, although film and narration are ready one after the other";
    EXPECT_FALSE(IsLoadingWinShown());
    EXPECT_TRUE(SoundGroup::Find("Intro")->IsPlaying());
    EXPECT_EQ(Device::SleepTimeout(), Device::NeverSleep);
    EXPECT_FALSE(IsShown("_skipButton"));

    client.Run(0.5);
    EXPECT_EQ(client.TextOf(player, "_dialogueText"), "Play Again");
    // The first click only brings up the skip button; the film plays on to its end.
    client.Click(Vector2{5, 5});
    EXPECT_TRUE(IsShown("_skipButton"));

    ASSERT_TRUE(RunUntilTold("ended"));
    EXPECT_FALSE(SoundGroup::Find("Intro")->IsPlaying());
    EXPECT_EQ(Device::SleepTimeout(), Device::NeverSleep) << "until the player is hidden";
    EXPECT_TRUE(Find("Container/_endImage")->GetComponent<Image>()->Sprite());
    EXPECT_TRUE(IsShown("Container/_endImage"));
    EXPECT_FALSE(IsShown("Container/Picture"));
    EXPECT_FALSE(IsShown("_skipButton"));
    TakeStory();

    client.Click(Find("_replayButton"));
    ASSERT_TRUE(RunUntilTold("started"));
    EXPECT_FALSE(IsShown("_replayButton"));
    UiEvent advance;
    // OnAdvance skips only while the skip button is shown. Here it is hidden, so the film goes on;
    // after the click the same call ends it at once, with no step needed.
    player->OnAdvance(advance);
    EXPECT_TRUE(video->IsPlaying()) << "nothing to press yet";
    client.Click(Vector2{5, 5});
    player->OnAdvance(advance);
    EXPECT_EQ(TakeStory(), (Story{"started", "ended"}));
    EXPECT_FALSE(video->IsPlaying());
    EXPECT_TRUE(IsShown("_replayButton"));
    // The first showing ran out by itself and adds nothing between its start and VideoReplay; the
    // skipped one adds VideoSkip and VideoStop.
    EXPECT_EQ(TakeReports(), (Story{"VideoStart intro", "VideoReplay intro", "VideoStart intro", "VideoSkip intro",
                                    "VideoStop intro"}));

    player->Hide();
    EXPECT_EQ(Device::SleepTimeout(), 60);
}

TEST_F(CinematicPlayerTest, PausesWithTheApplicationAndEndsWithItsWindow) {
    client.SignOn();
    // Nothing plays as yet, so this pause is not reported.
    Engine::SetPaused(true);
    client.Run(0.1);
    Engine::SetPaused(false);
    Show();
    ASSERT_TRUE(RunUntilTold("started"));
    Engine::SetPaused(true);
    client.Run(3);
    EXPECT_FALSE(video->IsPlaying());
    Engine::SetPaused(false);
    client.Run(0.1);
    EXPECT_TRUE(video->IsPlaying());

    // The canvas takes the player with it, as when a window closes. The timeout is restored within
    // the call, the narration is gone three seconds later, and the backend hears VideoStop, but no
    // "ended" is told.
    client.Canvas()->SetActive(false);
    EXPECT_EQ(Device::SleepTimeout(), 60);
    client.Run(3);
    EXPECT_FALSE(SoundGroup::Find("Intro"));
    EXPECT_EQ(TakeStory(), Story{"started"});
    EXPECT_EQ(TakeReports(), (Story{"VideoStart intro", "VideoPause intro", "VideoUnpause intro", "VideoStop intro"}));
}

TEST_F(CinematicPlayerTest, WaitsBehindOtherProgramsWhereItsSoundIsOff) {
    client.SignOn();
    Show();
    ASSERT_TRUE(RunUntilTold("started"));
    // Without background sound the film waits while another program has the focus; with it, the
    // film plays on. That is why just one pause and one unpause are reported for two rounds.
    for (bool playsSound : {false, true}) {
        SettingsManager::Instance()->SetIsPlaySoundInBackground(playsSound);
        InputEvents::SetFocus(false);
        client.Run(0.1);
        EXPECT_EQ(video->IsPlaying(), playsSound);
        InputEvents::SetFocus(true);
        client.Run(0.1);
        EXPECT_TRUE(video->IsPlaying());
    }
    EXPECT_EQ(TakeReports(), (Story{"VideoStart intro", "VideoPause intro", "VideoUnpause intro"}));
}

TEST_F(CinematicPlayerTest, ReportsItsEndAlsoBehindAWindow) {
    client.SignOn();
    auto canvas = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("UI"))->FindChild("CanvasRoot");
    player->Object().SetParent(canvas->FindChild("Screen").Get(), Placement::KeepLocal);
    for (const bool comesInBackground : {false, true}) {
        Show();
        ASSERT_TRUE(RunUntilTold("started"));
        Engine::SetPaused(comesInBackground);
        auto question = client.Add<EscapableWindow>("Question", canvas->FindChild("_dynamicUiRoot").Get());
        client.Run(0.1);
        Engine::SetPaused(false);
        client.Run(0.1);
        // The open question keeps the film halted even after the application has come back.
        ASSERT_FALSE(video->IsPlaying());
        client.Click(Vector2{5, 5});
        EXPECT_TRUE(IsShown("_skipButton"));
        player->Object().SetActive(false);
        SceneObject::Destroy(&question->Object());
        TakeStory();
        // A window in front halts the film without a report of its own. The pause and unpause of
        // the second round come from the application, and the unpause is reported though the film
        // still stands.
        EXPECT_EQ(TakeReports(), comesInBackground ? Story({"VideoStart intro", "VideoPause intro",
                                                            "VideoUnpause intro", "VideoStop intro"})
                                                   : Story({"VideoStart intro", "VideoStop intro"}));
    }
}

TEST_F(CinematicPlayerTest, CannotBeSkippedWithoutControls) {
    player->ToggleControlsEnabled(false);
    Show();
    ASSERT_TRUE(RunUntilTold("started"));
    client.Click(Vector2{5, 5});
    EXPECT_FALSE(IsShown("_skipButton"));
}

TEST_F(CinematicPlayerTest, SubtitlesThatAreTurnedOffTakeTheirLineAlong) {
    Show();
    ASSERT_TRUE(RunUntilTold("started"));
    client.Run(0.5);
    ASSERT_TRUE(IsShown("_subtitlesController"));
    // The setting changes during a pause. After the next half second the film is at about 1.0,
    // when the line would still be due until 1.2, so its absence comes from the setting.
    Engine::SetPaused(true);
    SettingsManager::Instance()->SetShowSubtitles(false);
    Engine::SetPaused(false);
    client.Run(0.5);
    EXPECT_FALSE(IsShown("_subtitlesController"));
}

TEST_F(CinematicPlayerTest, EndsOnceWhateverIsMissing) {
    const struct {
        const char* Name;
        // Damages the data that all rows share; the loop puts it back from whole.
        std::function<void()> Break;
        bool IgnoresVideo;
        Story Told;
        bool LogsError;
    } rows[] = {
        // The second error tells that no attempt has prepared it.
        {"the film", [&] { data->VideoFile = "Common000/Videos/Nowhere"; }, false, {"error", "ended", "error"}, false},
        {"the narration of a film", [&] { data->AudioFile = "Nowhere"; }, false, {"started", "ended"}, true},
        {"a narration alone", [&] { data->AudioFile = "Nowhere"; }, true, {"ended"}, true},
        {"all but subtitles", [&] { data->AudioFile = data->EndImageFile = ""; }, true, {"started", "ended"}, false},
        {"the end image", [&] { data->EndImageFile = "Nowhere"; }, false, {"started", "ended"}, true},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Name);
        CinematicData whole = *data;
        row.Break();
        Show(row.IgnoresVideo);
        // Runs a fixed time instead of waiting for "ended", so that a second "ended" would show up
        // as well.
        client.Run(4);
        EXPECT_EQ(TakeStory(), row.Told);
        EXPECT_EQ(!client.TakeErrors().empty(), row.LogsError);
        EXPECT_FALSE(IsLoadingWinShown());
        auto endImage = Find("Container/_endImage")->GetComponent<Image>();
        // The end image is on exactly when it has a picture, also in the rows that take the
        // picture away.
        EXPECT_EQ(endImage->IsActiveAndEnabled(), endImage->Sprite() != nullptr);
        player->Hide();
        *data = whole;
    }
}

TEST_F(CinematicPlayerTest, TriesThreeTimesToPrepareAFilm) {
    client.SignOn();
    hidesAtEnd = true;
    // A disabled VideoPlayer does not get prepared, so each attempt runs into its limit: three
    // times five seconds make 15, between the checks at 14 and 16.
    video->SetEnabled(false);
    Show();
    // Five seconds each.
    client.Run(14);
    EXPECT_EQ(TakeStory(), Story());
    client.Run(2);
    EXPECT_EQ(TakeStory(), (Story{"error", "ended"}));
    EXPECT_TRUE(client.HasLogged("VIDEO ERROR: Failed Video Prepare"));
    EXPECT_EQ(TakeReports(), (Story{"VideoPrepareTimeout intro", "VideoPrepareTimeout intro",
                                    "VideoPrepareTimeout intro", "VideoStop intro"}));
    EXPECT_FALSE(player->Object().IsActive());
    EXPECT_FALSE(IsLoadingWinShown());
}

TEST_F(CinematicPlayerTest, DissolvesInAWindowAndCoversTheScreen) {
    static const PropertyName Amount("_dissolveamount");
    auto picture = Find("Container/Picture")->GetComponent<RawImage>();
    auto container = Find("Container")->GetComponent<Rectangle>();
    Vector2 window = container->SizeDelta();
    Show();
    ASSERT_TRUE(RunUntilTold("started"));
    // In a window the film dissolves in: the amount starts high and has fallen to 0 after 0.9
    // seconds.
    EXPECT_GT(picture->Material()->Float(Amount), 0.5f);
    EXPECT_EQ(container->SizeDelta(), window);
    client.Run(0.9);
    EXPECT_EQ(picture->Material()->Float(Amount), 0);

    data->IsFullscreen = true;
    client.Canvas()->AddComponent<CanvasScaler>();
    Screen::SetSize(2340, 1080);
    player->StopPlayback();
    TakeStory();
    Show();
    ASSERT_TRUE(RunUntilTold("started"));
    // A film for the full screen does without the dissolve. It keeps 16 to 9 and fills the width:
    // 2340 wide makes it 1316.25 high, more than the 1080 of the screen, so it reaches beyond the
    // top or bottom.
    EXPECT_TRUE(picture->HasDefaultMaterial());
    EXPECT_NEAR(container->Width(), 2340, 0.1);
    EXPECT_NEAR(container->Width() / container->Height(), 16 / 9.0, 0.001);
    Screen::SetSize(1920, 1080);
    client.Step();
    EXPECT_NEAR(container->Width(), 1920, 0.1) << "the player has resized the window";

    player->StopPlayback(true);
    // The size from before the full screen comes back, and the end image set next dissolves in
    // like the film in its window.
    EXPECT_EQ(container->SizeDelta(), window);
    player->SetEndImage("Common000/Story/Intro");
    client.Run(0.1);
    EXPECT_GT(Find("Container/_endImage")->GetComponent<Image>()->Material()->Float(Amount), 0.5f);
}

TEST_F(CinematicPlayerTest, AMissingLastPictureLeavesNoOtherInItsPlace) {
    player->Object().SetActive(true);
    player->SetEndImage("Common000/Story/Intro");
    auto picture = Find("Container/_endImage")->GetComponent<Image>();
    ASSERT_TRUE(client.RunUntil([&] { return picture->Sprite() != nullptr; }));
    // The picture from the first call must not stay when the second one cannot be found; the image
    // is turned off instead.
    player->SetEndImage("Nowhere");
    client.Run(0.1);
    EXPECT_FALSE(picture->IsActiveAndEnabled());
    EXPECT_FALSE(client.TakeErrors().empty());
}

TEST_F(CinematicPlayerTest, TheLastSubtitleDoesNotEndTheFilm) {
    Show();
    ASSERT_TRUE(RunUntilTold("started"));
    const SubtitleEvent& last = data->SubtitleEvents.back();
    // 0.2 + 1 + 0.1 leads to 1.3 seconds, just past the last line, while the film is longer.
    client.Run(last.StartTime + last.Duration + 0.1);
    EXPECT_TRUE(video->IsPlaying());
    EXPECT_TRUE(RunUntilTold("ended"));
}

TEST_F(CinematicPlayerTest, PlaysFetchedFilmsWhereTheyAreNotShipped) {
    std::string shipped = Files::Join(BundlePlatform::ShippedFolder(), "common000/videos/intro.mp4");
    std::string fetched = AssetBundleManager::GetLocalDataFilePath("common000/videos/intro.mp4");
    Files::MakeFolders(fetched.substr(0, fetched.rfind('/')));
    // The film is moved, not copied, so the shipped folder no longer has it and playback depends
    // on the fetched file.
    ASSERT_TRUE(Files::Move(shipped, fetched));
    *BundlePlatform::DownloadsVideos = true;
    data->EndImageFile = data->AudioFile = "";
    Show();
    EXPECT_TRUE(RunUntilTold("started"));
    // The log line tells which way was taken, since "started" alone would not show where the film
    // came from.
    EXPECT_TRUE(client.HasLogged("Loading video by URL at: file://" + fetched));
}
