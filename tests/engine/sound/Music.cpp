/*
 * Plays generated tones of 2 and 4 seconds from playlists with cross fades of half a second, and
 * steps the client's time to see which piece is heard, from where and how loudly. The fixture
 * writes the sounds and the template first and then copies the template into the scene, which
 * brings the playlists and sound groups into being. The tests look both at what Music says of
 * itself and at the sounds that are really playing.
 */
#include "engine/sound/Music.h"

#include <cmath>

#include <gtest/gtest.h>

#include "engine/sound/SoundGroup.h"
#include "engine/sound/Sounds.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestSound.h"

namespace {

class MusicTest : public testing::Test {
protected:
    MusicTest() {
        content.Write("sounds/Music/One.wav", ToneFile(4));
        content.Write("sounds/Music/Two.wav", ToneFile(2));
        content.Write("sounds/Music/Four.wav", ToneFile(4));
        // Line and Bell play the same clip and differ only in the speech flag, so a difference in
        // their effect on the music comes from that flag.
        content.Write("templates/Menu.yaml", R"(
Menu Loader:
  components: {Playlist: {name: Menu, clips: [Music/One, Music/Two], crossFadeTime: 0.5}}
  children:
    Town: {components: {Playlist: {name: Town, clips: [Music/One, Music/Two, Music/Four], crossFadeTime: 0.5}}}
    Line: {components: {SoundGroupLoader: {clip: Music/Two, speech: true}}}
    Bell: {components: {SoundGroupLoader: {clip: Music/Two}}}
)");
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Menu"));
    }

    // Leaves only the music, so that voices of Line and Bell don't disturb counts and indexes.
    static std::vector<HeardSound> Heard() {
        std::vector<HeardSound> all = PlayingSound::All();
        std::erase_if(all, [](const HeardSound& sound) { return sound.Kind != SoundKind::Music; });
        return all;
    }

    TestContent content;
    TestClient client;
};

TEST_F(MusicTest, GoesThroughItsPlaylist) {
    EXPECT_FALSE(Music::ChangePlaylist("Unknown"));
    EXPECT_TRUE(Music::ChangePlaylist("Menu"));
    EXPECT_EQ(Music::PlaylistName(), "Menu");
    // Choosing a playlist doesn't start it.
    EXPECT_EQ(Music::State(), MusicState::Stopped);
    EXPECT_FALSE(Music::Play("Three"));

    Music::SetLoops(false);
    EXPECT_TRUE(Music::Play("One"));
    // One lasts 4 seconds, so Two begins at 3.5, half a second before its end. The checks are at
    // 3.4, 3.6, 4.2 and 5.6 seconds; Two ends at 5.5, and without loops nothing follows.
    client.Run(3.4);
    EXPECT_EQ(std::pair(Music::CurrentClip(), Music::State()), std::pair(std::string("One"), MusicState::Playing));
    client.Run(0.2);
    EXPECT_EQ(std::pair(Music::CurrentClip(), Music::State()), std::pair(std::string("Two"), MusicState::CrossFading));
    client.Run(0.6);
    EXPECT_EQ(Music::State(), MusicState::Playing);
    client.Run(1.4);
    EXPECT_EQ(std::pair(Music::CurrentClip(), Music::State()), std::pair(std::string(), MusicState::Stopped));
}

TEST_F(MusicTest, BeginsItsPlaylistAgainAsLongAsItAdvances) {
    Music::ChangePlaylist("Menu");
    Music::SetLoops(true);
    Music::Play("Two");
    // Two is the last piece and lasts 2 seconds, so One begins at 1.5. It ends at 5.5, before the
    // check at 6.1, and nothing follows it once advancing is off.
    client.Run(2.1);
    EXPECT_EQ(Music::CurrentClip(), "One");
    Music::SetAdvances(false);
    client.Run(4);
    EXPECT_EQ(Music::State(), MusicState::Stopped);
}

TEST_F(MusicTest, PlaysAnyPieceUntilItIsStopped) {
    Music::ChangePlaylist("Menu");
    EXPECT_TRUE(Music::PlayRandom());
    EXPECT_NE(Music::State(), MusicState::Stopped);
    Music::Stop();
    EXPECT_EQ(Music::State(), MusicState::Stopped);
}

TEST_F(MusicTest, EveryFadeEnds) {
    int ended = 0;
    Music::FadeTo(0, 1, [&] { ended++; });
    client.Run(0.5);
    EXPECT_NEAR(Music::Volume(), 0.5f, 0.02f);
    EXPECT_EQ(ended, 0);
    // A new fade ends the one before it at once and calls its callback, before any time has
    // passed. The callbacks add 1 and 10, so the sum tells which of them have run, and how often.
    Music::FadeTo(1, 1, [&] { ended += 10; });
    EXPECT_EQ(ended, 1) << "or who waits for it would wait forever";
    client.Run(1.1);
    EXPECT_EQ(ended, 11);
    EXPECT_FLOAT_EQ(Music::Volume(), 1);
}

TEST(Sounds, SlidersFollowTheEar) {
    TestClient client;
    auto decibels = [](float louder, float softer) { return 20 * std::log10(louder / softer); };
    // Sets the music slider to a share of the master slider and returns both gains.
    auto gains = [](float all, float music) {
        Sounds::Master().Volume = all;
        Sounds::Music().Volume = all * music;
        return std::pair(Sounds::MasterGain(), Sounds::MusicGain());
    };
    auto [all, music] = gains(0.5f, 0.5f);
    EXPECT_NEAR(decibels(1, music), 6, 0.1f);
    // Halving the slider takes away 10 decibels, which an ear takes for half as loud.
    EXPECT_NEAR(decibels(music, gains(0.5f, 0.25f).second), 10, 0.1f) << "half as loud";
    EXPECT_EQ(gains(0, 0.5f), std::pair(0.f, 0.f));
    for (float volume : {0.1f, 0.25f, 0.8f, 1.f}) {
        auto [sounds, softer] = gains(volume, 0.5f);
        // With the same share, the distance between the two gains stays the same wherever the
        // master slider stands.
        EXPECT_NEAR(decibels(sounds, softer), decibels(all, music), 0.1f) << "at " << volume;
    }
}

TEST_F(MusicTest, StepsBackWhileSomebodySpeaks) {
    Music::ChangePlaylist("Menu");
    Music::Play("One");
    SoundGroup::Find("Bell")->Play();
    client.Run(0.5);
    // Bell isn't speech, so the music keeps its volume.
    EXPECT_FLOAT_EQ(Heard()[0].Volume, 1);
    SoundGroup::Find("Line")->Play();
    client.Run(0.5);
    EXPECT_LT(Heard()[0].Volume, 0.4f);
    SoundGroup::Find("Line")->Stop();
    client.Run(1.3);
    EXPECT_FLOAT_EQ(Heard()[0].Volume, 1);
}

TEST_F(MusicTest, APieceRingsOutWhileTheNextBegins) {
    Music::ChangePlaylist("Menu");
    Music::Play("One");
    // Within the cross fade from 3.5 to 4 seconds. When a piece ends by itself, both play at full
    // volume.
    client.Run(3.7);
    ASSERT_EQ(Heard().size(), 2u);
    for (const HeardSound& sound : Heard())
        EXPECT_EQ(sound.Volume, 1);
}

TEST_F(MusicTest, PiecesFadeOutOnAQuickWayToo) {
    Music::ChangePlaylist("Town");
    Music::Play("One");
    client.Run(1);
    Music::Play("Two");
    client.Run(0.1);
    Music::Play("Four");
    client.Run(0.1);
    ASSERT_EQ(Heard().size(), 3u);
    // After 0.2 of its 0.5 seconds of fading, One should still have about 0.6: the second change
    // must not cut it off.
    EXPECT_GT(Heard()[0].Volume, 0.4f);
    // Back to the first, which is still heard.
    Music::Play("One");
    client.Run(0.6);
    ASSERT_EQ(Heard().size(), 1u);
    // It was heard for 1, 0.1, 0.1 and 0.6 seconds, so 1.8 means that it went on and didn't start
    // anew. The other two have faded out by then.
    EXPECT_NEAR(Heard()[0].Position, 1.8, 0.1);
    EXPECT_EQ(Heard()[0].Volume, 1);
}

TEST_F(MusicTest, APieceThatWasLeftGoesOn) {
    Music::ChangePlaylist("Menu");
    Music::Play("One");
    client.Run(2);
    Music::Play("Two");
    client.Run(1);
    Music::Play("One");
    // One goes on from where it was left, at 2 seconds, and not from where its fading ended.
    EXPECT_NEAR(Heard().back().Position, 2, 0.05);
    client.Run(0.1);
    EXPECT_LT(Heard().back().Volume, 0.5f);

    Music::SetLoops(false);
    Music::Play("Two");
    EXPECT_EQ(Heard().back().Position, 0) << "what is played once is played from the start";
}

}  // namespace
