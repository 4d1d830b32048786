/*
 * Covers sounds that have to be loaded before they can play: lines of cards and of the announcer,
 * effects, the sounds of timelines and those of the interface. The fixture puts its own functions
 * into SpokenLines, which load from the catalog in one fixed language, and a flag stands for a
 * language that is still changing. The first request for a sound starts a load and is played some
 * frames later, while a later one finds the group and plays at once. The tests count callbacks to
 * see that each request is answered.
 */
#include "assets/LoadingUtilities.h"
#include "audio/AudioAssetManager.h"
#include "audio/AudioPlaybackManager.h"
#include "audio/SpokenLines.h"
#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Director.h"
#include "tests/support/audio/TestSounds.h"

namespace {

// Outside the fixture, so that the function given to SpokenLines needs no pointer to a test. Its
// value survives a test, and the constructor therefore resets it.
bool isLanguageChanging;

class LoadedSoundsTest : public TestSounds {
protected:
    LoadedSoundsTest() {
        isLanguageChanging = false;
        SpokenLines::IsLoading = [] { return isLanguageChanging; };
        SpokenLines::GetAudio = [](const std::string& name, uint32_t pack) {
            return Load(LoadingUtilities::GetAudioCreatorPath("en_US", name, pack));
        };
        SpokenLines::GetArenaVOAudio = [](const std::string& name, uint32_t pack) {
            return Load(LoadingUtilities::GetArenaAudioCreatorPath("en_US", name, pack));
        };
        // These paths must be the ones that are built from the names Guard and Welcome. Guard has
        // one loader for its speech and one for its effects.
        AddLoader("Common000/Cards/Audio/Prefabs/en_US/Guard Audio Loader [en_US]", "guard_hello");
        AddLoader("Common000/Cards/Audio/Prefabs/SFX/Guard Audio Loader [SFX]", "guard_sword");
        AddLoader("Common000/Audio/ArenaVO/Prefabs/en_US/Welcome Audio Loader [en_US]", "welcome");
        AddLoader("Common000/Audio/FxSfx/Prefabs/fire", "fire");
        Start();
    }

    static AssetCatalog::LoadOperation Load(const std::string& path) {
        return AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path);
    }
    // The card needs only its unique name, from which the path of its loaders is made.
    void PlayCard(const std::string& sound) {
        auto card = Make<Card>();
        card->ResourceId.UniqueName = "Guard";
        AudioPlaybackManager::PlayCardAudio(card, sound, [this] { ended++; });
    }
    void PlayAnnouncer(const std::string& line) {
        auto entry = Make<ArenaVOData>();
        entry->ResourceId.UniqueName = "Welcome";
        AudioPlaybackManager::PlayArenaVOAudio(entry, line, [this] { ended++; });
    }

    int ended = 0;
};

TEST_F(LoadedSoundsTest, CardsSpeakAndTellWhenTheyHaveFinished) {
    PlayCard("guard_hello");
    EXPECT_TRUE(client.RunUntil([] { return Plays("guard_hello"); }));
    PlayCard("guard_sword");
    // No frame has passed since the request, so loading the speech of the card must have brought
    // its effects as well.
    EXPECT_TRUE(Plays("guard_sword")) << "it came along";
    EXPECT_EQ(ended, 0);
    client.Run(2.1);
    EXPECT_EQ(ended, 2);

    PlayCard("unknown");
    PlayCard("");
    // The card is loaded, so it is known at once that it lacks these sounds, and both callbacks
    // come before the calls return.
    EXPECT_EQ(ended, 4);
    AudioPlaybackManager::PlayCardAudio(nullptr, "guard_hello", [this] { ended++; });
    client.Run(0.1);
    // Without a card the callback is not called, although the group guard_hello is known by now.
    EXPECT_EQ(ended, 4);
}

TEST_F(LoadedSoundsTest, LinesWaitForTheLanguageButEffectsDoNot) {
    isLanguageChanging = true;
    PlayCard("guard_hello");
    AudioPlaybackManager::PlayFxSfxAudio("fire", 0);
    EXPECT_TRUE(client.RunUntil([] { return Plays("fire"); }));
    // The effect was asked for later and is heard already, while the line has not even been
    // loaded.
    EXPECT_FALSE(Knows("guard_hello"));
    isLanguageChanging = false;
    EXPECT_TRUE(client.RunUntil([] { return Plays("guard_hello"); }));
}

TEST_F(LoadedSoundsTest, ALineThatIsStoppedWhileItLoadsIsNotPlayed) {
    PlayAnnouncer("welcome");
    PlayAnnouncer("welcome");
    // One stop applies to both waiting requests. Their callbacks come later and not within this
    // call, as the next check shows.
    AudioPlaybackManager::StopArenaVOAudio("welcome");
    EXPECT_EQ(ended, 0);
    EXPECT_TRUE(client.RunUntil([this] { return ended == 2; }));
    EXPECT_FALSE(Plays("welcome"));

    PlayAnnouncer("welcome");
    // The line is loaded from the first time, so it plays without a frame in between.
    EXPECT_TRUE(Plays("welcome"));
    AudioPlaybackManager::StopArenaVOAudio("welcome");
    client.Step();
    EXPECT_EQ(ended, 3);
    AudioPlaybackManager::PlayArenaVOAudio(nullptr, "unknown", [this] { ended++; });
    EXPECT_EQ(ended, 4);
}

TEST_F(LoadedSoundsTest, TimelinesLoadTheirSoundsBefore) {
    // Fire is given once by its name and once by its whole path. One clip has no sound and one
    // names a sound that does not exist.
    content.Write("timelines/Fire.yaml", R"(
tracks:
  - class: AudioControlTrack
    clips: [{audioEventName: fire}, {}, {audioEventName: Common000/Audio/FxSfx/Prefabs/fire}, {audioEventName: lost}]
)");
    auto director = client.Add<Director>();
    director->SetTimeline(AssetCache::Load<Timeline>("Fire"));
    // The list also holds a null pointer and a director without a timeline, and both must be
    // passed over.
    auto sounds = AudioPlaybackManager::LoadPlayableDirectorsAudio({nullptr, client.Add<Director>(), director});
    EXPECT_FALSE(sounds->AreSoundsReady());
    // A failed load counts as finished, or whoever waits for the sounds would wait forever.
    EXPECT_TRUE(client.RunUntil([&] { return sounds->AreSoundsReady(); })) << "though one is missing";
    EXPECT_TRUE(Knows("fire"));
    client.TakeErrors();
    sounds->Unload();
    // After unloading there is nothing left to wait for.
    EXPECT_TRUE(sounds->AreSoundsReady());
}

TEST_F(LoadedSoundsTest, InterfaceSoundsComeAnewWithEachScene) {
    AddLoader("AppBase/UI/SFX/Prefabs/Click", "MouseClickBtn");
    AddLoader("AppBase/UI/SFX/Prefabs/Hover", "MouseOverBtn");
    // Called again because two loaders have been added since the constructor did it.
    Start();
    for (int scene = 0; scene < 2; scene++) {
        CoroutineHandler::Start(AudioPlaybackManager::LoadSfx());
        EXPECT_TRUE(client.RunUntil([] { return Knows("MouseClickBtn") && Knows("MouseOverBtn"); }));
        SceneObject::Destroy(SceneObject::Find("AudioPlaybackObject"));
        // The object and its groups go only with the next frame. The second round then shows that
        // LoadSfx really loads again.
        client.Step();
        EXPECT_FALSE(Knows("MouseClickBtn"));
    }
}

}  // namespace
