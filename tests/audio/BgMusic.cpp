/*
 * Follows background music through its life: a trigger picks an entry of the configuration, its
 * playlist and ambient sound are loaded, they replace the present ones, and a callback reports the
 * end. Fades and MusicSilence objects lower the volume on top of this, and many tests let them
 * overlap with a change. Loading takes some frames, so the tests wait for the name of the clip
 * before they judge volumes. Menu and Store have files, while LevelUp points to none and stands
 * for music that fails to load.
 */
#include "audio/AudioPlaybackManager.h"
#include "audio/MusicSilence.h"
#include "base/Text.h"
#include "engine/sound/Music.h"
#include "engine/sound/Sounds.h"
#include "tests/support/audio/TestSounds.h"

namespace {

using enum AudioBgMusicTriggerType;

class BgMusicTest : public TestSounds {
protected:
    BgMusicTest() {
        // The names made here must agree with those in Add: Menu gives the clip "Menu Theme", the
        // playlist Menu and the ambient group Menu_ambient.
        for (std::string name : {"Menu", "Store"}) {
            content.Write("sounds/" + name + " Theme.wav", ToneFile(4));
            content.Write("templates/Music/" + name + ".yaml", "Loader: {components: {Playlist: {name: " + name +
                                                                   ", clips: [" + name +
                                                                   " Theme], crossFadeTime: 0.1}}}");
            AddLoader("Common000/Audio/FxSfx/Prefabs/" + name + "_ambient", name + "_ambient");
        }
        Add(MainMenuState, "Menu");
        Add(StoreState, "Store");
        // Has no files.
        Add(LevelUp, "Lost");
        // Comes last, when the files, the loaders and the configuration are complete.
        Start();
    }

    // The new list element already has its Data, which is fetched back and filled. A test can
    // change the returned data until the trigger is used.
    static Ptr<AudioBgMusicData> Add(AudioBgMusicTriggerType trigger, const std::string& name) {
        auto& list = GameManager::Instance().Config->AudioPlaybackData->AudioBgMusicTriggerList;
        list.push_back({.Trigger = trigger});
        Ptr<AudioBgMusicData> music = list.back().Data;
        music->PrefabPath = "Music/" + name;
        music->Playlist = name;
        music->StartingClip = name + " Theme";
        music->Ambient = name + "_ambient";
        return music;
    }
    void Change(AudioBgMusicTriggerType trigger) {
        AudioPlaybackManager::TriggerBgMusicChange(trigger, [this] { ended++; });
    }
    // The result is checked, so music that never arrives fails here and not in some later line.
    void WaitFor(const std::string& name) {
        EXPECT_TRUE(client.RunUntil([&] { return Text::EqualIgnoringCase(Music::CurrentClip(), name + " Theme"); }));
    }

    // The 0.3 seconds outlast the cross-fade of 0.1, so the music has its full volume when a test
    // goes on.
    void BeginInTheMenu() {
        Change(MainMenuState);
        WaitFor("Menu");
        client.Run(0.3);
    }

    // Read from fresh data, as Add leaves the volume at its default.
    const float usualVolume = AudioBgMusicData().PlaylistVolume;
    int ended = 0;
};

TEST_F(BgMusicTest, FollowsTheGame) {
    Change(MainMenuState);
    WaitFor("Menu");
    // The first music fades in from nothing, so its clip is current before it can be heard.
    EXPECT_EQ(Music::Volume(), 0);
    client.Run(0.3);
    EXPECT_FLOAT_EQ(Music::Volume(), usualVolume);
    EXPECT_TRUE(client.RunUntil([] { return Plays("Menu_ambient"); }));

    Change(StoreState);
    WaitFor("Store");
    // With music already playing, the volume does not start from 0 again.
    EXPECT_FLOAT_EQ(Music::Volume(), usualVolume);
    EXPECT_TRUE(client.RunUntil([] { return Plays("Store_ambient"); }));
    client.Run(0.3);
    EXPECT_FALSE(Plays("Menu_ambient"));

    // Kept because the name alone cannot tell a new ambient voice from the old one.
    auto voices = SoundGroup::PlayingVoices();
    Change(StoreState);
    client.Run(0.5);
    EXPECT_EQ(Music::State(), MusicState::Playing) << "and not from the beginning";
    EXPECT_TRUE(Plays("Store_ambient"));
    EXPECT_NE(SoundGroup::PlayingVoices(), voices) << "the ambient sound has faded out and begun again";

    // No entry exists for PlayState in this test, so the request leaves the music alone.
    Change(PlayState);
    client.Run(0.5);
    EXPECT_EQ(Music::CurrentClip(), "Store Theme");
    EXPECT_EQ(ended, 0);

    AudioPlaybackManager::StopBgMusic();
    client.Step();
    // Of the four requests just one has reported its end, and not before the music was stopped.
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(Plays("Store_ambient"));
}

TEST_F(BgMusicTest, ALaterMusicOvertakesOneThatIsStillLoading) {
    Change(MainMenuState);
    Change(StoreState);
    WaitFor("Store");
    // Time enough for the overtaken Menu to finish loading, which must not bring it back.
    client.Run(0.5);
    EXPECT_EQ(Music::CurrentClip(), "Store Theme");
}

TEST_F(BgMusicTest, MusicThatCannotBeLoadedEndsAtOnceAndThePresentOneGoesOn) {
    BeginInTheMenu();
    // Its ambient sound begins anew, once it has faded out.
    Change(MainMenuState);
    client.Run(0.1);
    // The failing request comes while the ambient sound is between its fade-out and its new start,
    // and must not cancel that start.
    Change(LevelUp);
    EXPECT_TRUE(client.RunUntil([this] { return ended == 1; }));
    EXPECT_EQ(Music::CurrentClip(), "Menu Theme");
    client.Run(0.5);
    EXPECT_TRUE(Plays("Menu_ambient"));
    // The missing files are expected to leave errors behind.
    client.TakeErrors();
}

TEST_F(BgMusicTest, ThePlayerSetsHowLoudItIs) {
    // Without an ambient sound the music is the only sound, so front() in the helper below is sure
    // to be the music.
    Add(PlayState, "Menu")->Ambient.clear();
    Change(PlayState);
    WaitFor("Menu");
    client.Run(0.3);
    auto heard = [this] {
        // A changed setting reaches the playing sound with the next frame.
        client.Step();
        return PlayingSound::All().front().Volume;
    };
    EXPECT_FLOAT_EQ(heard(), usualVolume);
    Sounds::Music().Volume = 0.5f;
    EXPECT_LT(heard(), 0.2f);
    Sounds::Music().IsMuted = true;
    EXPECT_EQ(heard(), 0);
}

// As in the intro of a match.
TEST_F(BgMusicTest, TheEndOfOneMayBeginTheNext) {
    // LevelUp cannot be loaded and so ends at once. Its callback then asks for the Menu while the
    // manager is still busy reporting the end, and this request must not get lost.
    AudioPlaybackManager::TriggerBgMusicChange(LevelUp,
                                               [] { AudioPlaybackManager::TriggerBgMusicChange(MainMenuState); });
    WaitFor("Menu");
    client.TakeErrors();
}

TEST_F(BgMusicTest, FadesOutForAFilmAndInAgain) {
    // With nothing to fade, the callback is called before the function returns.
    AudioPlaybackManager::FadeBgMusicVolumeOut([this] { ended++; });
    EXPECT_EQ(ended, 1) << "without music";
    BeginInTheMenu();

    AudioPlaybackManager::FadeBgMusicVolumeOut(1, [this] { ended++; });
    // One callback was counted before. The fade of 1 second is still under way at 0.9 and is over
    // at 1.1.
    client.Run(0.9);
    EXPECT_EQ(ended, 1);
    client.Run(0.2);
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(Music::Volume(), 0);
    EXPECT_FALSE(Plays("Menu_ambient"));
    AudioPlaybackManager::FadeBgMusicVolumeOut([this] { ended++; });
    EXPECT_EQ(ended, 3) << "it is silent already";
    client.Run(0.3);

    Sounds::Music().Volume = 0.4f;
    AudioPlaybackManager::FadeBgMusicVolumeIn(1);
    client.Run(1.1);
    // Music::Volume() leaves out the player's setting of 0.4, so a fade-in has to end at the usual
    // value and not at a product of the two.
    EXPECT_FLOAT_EQ(Music::Volume(), usualVolume) << "the setting applies besides";
    EXPECT_TRUE(Plays("Menu_ambient"));
}

TEST_F(BgMusicTest, IsSilentUntilTheLastFilmHasReturnedIt) {
    BeginInTheMenu();
    // The optionals let a test end each silence at a chosen moment. Both overlap here, and ending
    // the first must not bring the music back.
    std::optional<MusicSilence> first(0.2f), second(0.2f);
    client.Run(0.3);
    first.reset();
    Change(StoreState);
    WaitFor("Store");
    client.Run(0.3);
    // The new music is loaded and current, but it takes over the silence, and its ambient sound is
    // held back too.
    EXPECT_EQ(Music::Volume(), 0);
    EXPECT_FALSE(Plays("Store_ambient"));
    second.reset();
    client.Run(0.3);
    EXPECT_FLOAT_EQ(Music::Volume(), usualVolume);
    EXPECT_TRUE(Plays("Store_ambient"));
}

TEST_F(BgMusicTest, StaysSilentWhenAFilmFollowsAtOnce) {
    BeginInTheMenu();
    std::optional<MusicSilence> silence(0.2f);
    client.Run(0.3);
    silence.reset();
    // The second silence begins in the same frame in which the first ends, so the fade-in that has
    // just been asked for must give way to it.
    silence.emplace(0.2f);
    client.Run(0.5);
    EXPECT_EQ(Music::Volume(), 0);
    EXPECT_FALSE(Plays("Menu_ambient"));
}

TEST_F(BgMusicTest, ThePresentMusicComesBackAfterAFilmWhenTheNextCannotBeRead) {
    BeginInTheMenu();
    std::optional<MusicSilence> silence(0.2f);
    client.Run(0.3);
    Change(LevelUp);
    // The silence ends while LevelUp is still loading. When that fails, the Menu has to return to
    // its volume and not stay at 0.
    silence.reset();
    client.Run(0.5);
    EXPECT_FLOAT_EQ(Music::Volume(), usualVolume);
    client.TakeErrors();
}

TEST_F(BgMusicTest, MusicThatWasFadedOutOnTheWayIntoAMatchDoesNotComeBack) {
    BeginInTheMenu();
    std::optional<MusicSilence> silence(0.2f);
    // This fade-out is asked for during the silence and outlasts it: the end of the silence only
    // gives back what the silence itself took.
    AudioPlaybackManager::FadeBgMusicVolumeOut();
    silence.reset();
    client.Run(0.5);
    EXPECT_EQ(Music::Volume(), 0);
}

TEST_F(BgMusicTest, AnAmbientThatComesBackWhileItFadesOutBeginsAfterwards) {
    // The steps of 0.1 seconds are shorter than the ambient fade-out, so Menu_ambient is wanted
    // again while it is still fading.
    for (auto trigger : {MainMenuState, StoreState, MainMenuState}) {
        Change(trigger);
        client.Run(0.1);
    }
    client.Run(0.5);
    EXPECT_TRUE(Plays("Menu_ambient"));
    // The new start must not inherit the lowered volume of the fade.
    EXPECT_FLOAT_EQ(SoundGroup::Find("Menu_ambient")->Volume(), 1);
}

TEST_F(BgMusicTest, AnAmbientThatIsStillLoadingGoesWithItsMusic) {
    Change(StoreState);
    WaitFor("Store");
    client.Run(0.3);
    Change(MainMenuState);
    WaitFor("Menu");
    // Asked for as soon as the Menu's clip is current, when its ambient sound may still be on its
    // way. That sound must not start late beside the Store's.
    Change(StoreState);
    client.Run(0.5);
    EXPECT_FALSE(Plays("Menu_ambient"));
    EXPECT_TRUE(Plays("Store_ambient"));
}

TEST_F(BgMusicTest, APieceThatWasFadedOutIsNotHeardBelowTheNext) {
    // Returns the highest volume of music that is more than 1 second into its piece. A piece that
    // has just begun cannot get that far in the 0.5 seconds measured below, so only the old one
    // counts.
    auto loudest = [this](double seconds) {
        float loudest = 0;
        for (double time = 0; time < seconds; time += TestClient::FrameTime) {
            client.Step();
            for (const HeardSound& sound : PlayingSound::All()) {
                if (sound.Kind == SoundKind::Music && sound.Position > 1)
                    loudest = std::max(loudest, sound.Volume);
            }
        }
        return loudest;
    };
    Change(MainMenuState);
    WaitFor("Menu");
    // Brings the Menu's piece beyond the 1 second that the helper asks for, as it would otherwise
    // be left out.
    client.Run(1.2);
    AudioPlaybackManager::FadeBgMusicVolumeOut();
    client.Run(0.3);
    Change(MainMenuState);
    client.Run(0.3);
    EXPECT_FLOAT_EQ(Music::Volume(), usualVolume) << "the same piece goes on";

    AudioPlaybackManager::FadeBgMusicVolumeOut();
    client.Run(0.3);
    Change(StoreState);
    // Changing to the Store must not raise the faded piece again for the length of the cross-fade.
    EXPECT_EQ(loudest(0.5), 0);
    EXPECT_EQ(Music::CurrentClip(), "Store Theme");
}

}  // namespace
