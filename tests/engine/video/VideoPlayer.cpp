/*
 * Puts a player on a film of known colours, moves the client's time on with Run or Step, and
 * compares picture, state and reported events with what that moment should give. The fixture's
 * callbacks write the events into one story, and TakeStory empties it, so a check sees just what
 * happened since the last one. Colours stand for positions: red up to 0.5 seconds, green up to 1.0
 * and blue up to 1.5.
 */
#include "engine/video/VideoPlayer.h"

#include <random>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/content/AssetCache.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestFilm.h"

namespace {

using Story = std::vector<std::string>;

class VideoPlayerTest : public testing::Test {
protected:
    VideoPlayerTest() {
        player->OnPrepared.Add([this] { story.push_back("prepared"); });
        player->OnEndReached.Add([this] { story.push_back("end"); });
        player->OnError.Add([this](const std::string& text) { story.push_back("error: " + text); });
    }

    // "red", "green" or "blue" above black.
    std::string Seen() const {
        // Rows count upwards, so the pixel near Height must be bright and the one in row 4 dark.
        // An upper pixel with no channel from 150 on is "black", which an upside-down frame would
        // give too. A lower pixel that isn't dark gives "?", which matches no colour.
        const Picture& picture = player->Texture()->Pixels();
        const uint8_t *above = picture.At(picture.Width / 2, picture.Height - 4), *below = picture.At(0, 4);
        const char* names[] = {"red", "green", "blue"};
        const uint8_t* brightest = std::max_element(above, above + 3);
        return *brightest < 150 ? "black" : *std::max_element(below, below + 3) < 50 ? names[brightest - above] : "?";
    }
    Story TakeStory() { return std::exchange(story, {}); }

    // Made at the first call and then shared. Tests that need a broken film change a copy.
    static const std::string& Film() {
        static const std::string film = FilmFile({{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}});
        return film;
    }

    TestContent content;
    TestClient client;
    Ref<VideoPlayer> player = client.Add<VideoPlayer>();
    Story story;
};

TEST_F(VideoPlayerTest, PlaysPausesMovesAndEnds) {
    content.Write("videos/Intro.mp4", Film());
    player->SetClip(AssetCache::Load<VideoClip>("Intro"));
    EXPECT_EQ(Seen(), "black");
    player->Prepare();
    EXPECT_FALSE(player->IsPrepared());
    client.Run(0.5);
    EXPECT_TRUE(player->IsPrepared());
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(TakeStory(), Story{"prepared"});
    EXPECT_EQ(Seen(), "red");

    player->SetTime(0);
    player->Play();
    // 0.45 is still within the first half second, and 0.2 more lead to 0.65, where green is shown.
    // The pause has to hold that time through two further seconds.
    client.Run(0.45);
    EXPECT_EQ(Seen(), "red");
    client.Run(0.2);
    EXPECT_EQ(Seen(), "green");
    player->Pause();
    client.Run(2);
    EXPECT_NEAR(player->Time(), 0.65, 0.02);
    EXPECT_EQ(Seen(), "green");

    // Moving has to bring the new frame even while paused, forwards and back. From 0.1, another
    // 1.3 seconds lead to 1.4, just before the film ends, and 0.2 more pass 1.5, so the end is
    // told only then.
    player->SetTime(1.2);
    client.Run(0.1);
    EXPECT_EQ(Seen(), "blue");
    player->SetTime(0.1);
    client.Run(0.1);
    EXPECT_EQ(Seen(), "red");
    player->Play();
    client.Run(1.3);
    EXPECT_EQ(Seen(), "blue");
    EXPECT_EQ(TakeStory(), Story());
    client.Run(0.2);
    EXPECT_EQ(TakeStory(), Story{"end"});
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(Seen(), "blue");

    player->Play();
    client.Run(0.1);
    EXPECT_EQ(Seen(), "red") << "from the start again";
    // Unlike running out, stopping gives up the preparation and tells no end.
    player->Stop();
    client.Run(2);
    EXPECT_FALSE(player->IsPrepared());
    EXPECT_EQ(TakeStory(), Story());
}

TEST_F(VideoPlayerTest, KeepsUpWhenFramesTakeLong) {
    // Half a second each.
    std::vector<Colour> colours(20, {1, 0, 0, 1});
    std::fill(colours.begin() + 10, colours.end(), Colour{0, 1, 0, 1});
    player->SetClip(Make<VideoClip>(std::make_shared<const std::string>(FilmFile(colours))));
    player->Play();
    client.Run(0.1);
    // This leads to 7.1 seconds, which is frame 14 counted from 0, while green begins with frame
    // 10. A player that went on by one frame a step would still show red.
    for (int i = 0; i < 7; i++)
        client.Step(1);
    EXPECT_EQ(Seen(), "green") << "from the sixth second on";
}

TEST_F(VideoPlayerTest, PlaysFilesAndTellsWhatIsWrongWithThem) {
    std::string path = Files::Join(content.Folder(), "film.mp4");
    Files::Write(path, Film());
    player->SetFile("file://" + path);
    player->Play();
    client.Run(0.1);
    EXPECT_EQ(TakeStory(), Story{"prepared"});
    EXPECT_TRUE(player->IsPlaying());

    // The path stays the same while the content changes, so Stop has to come before Play for the
    // file to be read again. One entry in the story means one error and no "prepared" before it.
    for (std::string broken : {std::string(), std::string("no film"), Film().substr(0, 3000)}) {
        Files::Write(path, broken);
        player->Stop();
        player->Play();
        client.Run(0.1);
        Story told = TakeStory();
        ASSERT_EQ(told.size(), 1u) << broken.size();
        EXPECT_TRUE(told[0].starts_with("error: ")) << told[0];
        EXPECT_FALSE(player->IsPlaying());
    }
    player->SetFile("/nowhere/film.mp4");
    player->Prepare();
    client.Run(0.1);
    EXPECT_EQ(TakeStory(), Story{"error: There is no film in /nowhere/film.mp4"});
}

TEST_F(VideoPlayerTest, DamagedFilmsComeToAnEndToo) {
    // The fixed seed repeats the same damage in each run, so a failure can be reproduced.
    std::mt19937 chance(1);
    for (int damages = 1; damages <= 20; damages++) {
        std::string film = Film();
        for (int i = 0; i < damages; i++)
            film[chance() % film.size()] = static_cast<char>(chance());
        player->SetClip(Make<VideoClip>(std::make_shared<const std::string>(film)));
        player->Play();
        // Sixty steps of 0.05 make 3 seconds, twice the length of the whole film. An error is as
        // good an ending as the real one, as long as the player doesn't go on playing.
        for (int i = 0; i < 60 && player->IsPlaying(); i++)
            client.Step(0.05);
        EXPECT_FALSE(player->IsPlaying()) << damages;
    }
}

TEST_F(VideoPlayerTest, GivesItsSoundToTheOutput) {
    Files::Write(Files::Join(content.Folder(), "film.mp4"), Film());
    player->SetFile(Files::Join(content.Folder(), "film.mp4"));
    player->Play();
    client.Run(0.6);
    auto heard = PlayingSound::All();
    ASSERT_EQ(heard.size(), 1u);
    std::vector<int16_t> samples(4800);
    EXPECT_EQ(heard[0].Supply->Open()->Read(samples), samples.size());
    // A full count of samples could still be silence, so the loudest one has to be well above
    // zero.
    EXPECT_GT(*std::max_element(samples.begin(), samples.end()), 8000);
    player->Pause();
    EXPECT_TRUE(PlayingSound::All().empty());
}

}  // namespace
