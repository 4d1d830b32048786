#include "engine/sound/Music.h"

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestSound.h"

namespace {

class MusicTest : public testing::Test {
protected:
    MusicTest() {
        content.Write("sounds/Music/One.wav", ToneFile(4));
        content.Write("sounds/Music/Two.wav", ToneFile(2));
        content.Write("templates/Menu.yaml", R"(
Menu Loader:
  components: {Playlist: {name: Menu, clips: [Music/One, Music/Two], crossFadeTime: 0.5}}
)");
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Menu"));
    }

    TestContent content;
    TestClient client;
};

TEST_F(MusicTest, GoesThroughItsPlaylist) {
    EXPECT_FALSE(Music::ChangePlaylist("Unknown"));
    EXPECT_TRUE(Music::ChangePlaylist("Menu"));
    EXPECT_EQ(Music::PlaylistName(), "Menu");
    EXPECT_EQ(Music::State(), MusicState::Stopped);
    EXPECT_FALSE(Music::Play("Three"));

    Music::SetLoops(false);
    EXPECT_TRUE(Music::Play("One"));
    client.Run(3.4);
    EXPECT_EQ(std::pair(Music::CurrentClip(), Music::State()), std::pair(std::string("One"), MusicState::Playing));
    client.Run(0.2);
    EXPECT_EQ(std::pair(Music::CurrentClip(), Music::State()), std::pair(std::string("Two"), MusicState::CrossFading));
    client.Run(0.6);
    EXPECT_EQ(Music::State(), MusicState::Playing);
    client.Run(1.4);
    EXPECT_EQ(std::pair(Music::CurrentClip(), Music::State()), std::pair(std::string(), MusicState::Stopped));

    Music::SetLoops(true);
    Music::Play("Two");
    client.Run(2.1);
    EXPECT_EQ(Music::CurrentClip(), "One");
    Music::SetAdvances(false);
    client.Run(4);
    EXPECT_EQ(Music::State(), MusicState::Stopped);
    EXPECT_TRUE(Music::PlayRandom());
    Music::Stop();
    EXPECT_EQ(Music::State(), MusicState::Stopped);
}

TEST_F(MusicTest, EveryFadeEnds) {
    int ended = 0;
    Music::FadeTo(0, 1, [&] { ended++; });
    client.Run(0.5);
    EXPECT_NEAR(Music::Volume(), 0.5f, 0.02f);
    EXPECT_EQ(ended, 0);
    Music::FadeTo(1, 1, [&] { ended += 10; });
    EXPECT_EQ(ended, 1) << "or who waits for it would wait forever";
    client.Run(1.1);
    EXPECT_EQ(ended, 11);
    EXPECT_FLOAT_EQ(Music::Volume(), 1);
}

}  // namespace
