/*
 * Seeks each configured film that has a video to the moment its subtitles end and checks that it
 * still plays there, so no film has to run in full. A film with its own audio must then stop soon,
 * and its end picture must exist.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "cinematics/SubtitlesController.h"
#include "config/GameManager.h"
#include "engine/draw/Texture.h"
#include "engine/video/VideoPlayer.h"
#include "tests/support/engine/TestClient.h"

TEST(FilmsOfTheGame, AreThereAndAsLongAsTheirSubtitles) {
    TestClient client;
    GameManager::Instance().InitializeForSim();
    const auto& films = GameManager::Instance().Config->Cinematics;
    ASSERT_FALSE(films.empty());
    for (const Ptr<CinematicData>& film : films) {
        SCOPED_TRACE(film->ResourceId.UniqueName);
        // Some are only told.
        if (film->VideoFile.empty())
            continue;
        EXPECT_TRUE(Files::Exists(Files::Join(Files::ContentFolder(), film->EndImageFile + ".png")) ||
                    AssetCache::Has<Texture>(film->EndImageFile));
        auto player = client.Add<VideoPlayer>();
        player->SetFile(Files::Join(Files::ContentFolder(), film->VideoFile + ".mp4"));
        // A film shorter than its subtitles would already be over here and fail the check 0.2 s
        // later.
        player->SetTime(SubtitlesController::GetCinematicDuration(*film));
        player->Play();
        client.Run(0.2);
        EXPECT_TRUE(player->IsPlaying());
        // A view is as long as the longest narration that it is shown with.
        client.Run(film->AudioFile.empty() ? 0 : 2);
        // With an audio file 2.2 s have passed and the film must have ended; without one no time
        // is added and it must still play.
        EXPECT_EQ(player->IsPlaying(), film->AudioFile.empty());
        SceneObject::Destroy(&player->Object());
    }
}
