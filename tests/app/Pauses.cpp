/*
 * Plays the wait for a solo match twice, once idle and once with presses on an empty spot, and
 * measures the game time from the search window until the loading screen begins to show.
 */
#include "engine/GameTime.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/TestGame.h"
#include "ui/loading/LoadingScreenManager.h"

using namespace Journey;

TEST(Pauses, TheSearchAndTheOpponentsPictureEndSoonerForWhoeverPressesOn) {
    for (bool isPatient : {true, false}) {
        TestGame game;
        PressAll(game,
                 {"_controls/_playBtn", "_soloModeItem", "Practice", "_difficultyItemNovice", "PlayWins/_playBtn"});
        ASSERT_TRUE(game.See("MatchSeekingWin"));
        const double begin = GameTime::ExactNow();
        // The counter lives in the lambda, so it goes on from check to check.
        EXPECT_TRUE(game.Until([&, frame = 0]() mutable {
            // Away from all controls.
            if (!isPatient && ++frame % 20 == 0)
                game.PressAt(Vector2(30, 400));
            return LoadingScreenManager::Opacity() > 0;
        }));
        const double seconds = GameTime::ExactNow() - begin;
        EXPECT_TRUE(isPatient ? seconds >= 4 : seconds <= 1) << seconds;
    }
}
