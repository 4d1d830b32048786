#include "engine/GameTime.h"
#include "match/board/MatchIntroSettings.h"
#include "match/hud/MatchUI.h"
#include "match/hud/mulligan/MulliganController.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/TestGame.h"
#include "ui/loading/LoadingScreenManager.h"

using namespace Journey;

namespace {

struct Pause {
    const char* Name;
    // How long somebody who only looks waits at least, and somebody who presses on at most, in seconds.
    double Patient, Impatient;
    std::function<bool(TestGame&)> Begin;
    std::function<bool()> IsOver;
};

bool AskForMatch(TestGame& game) {
    PressAll(game, {"_controls/_playBtn", "_soloModeItem", "Practice", "_difficultyItemNovice", "PlayWins/_playBtn"});
    return game.See("MatchSeekingWin");
}

bool IsHandOffered() {
    return TestGame::Find("MulliganWin") != nullptr;
}

const Pause Pauses[] = {
    {"the search and the opponent's picture", 4, 1, &AskForMatch, [] { return LoadingScreenManager::Opacity() > 0; }},
    {"the coins", 4.7, 2, [](TestGame& game) { return game.StartMatch() && !IsHandOffered(); },
     [] { return IsHandOffered(); }},
    {"the swapped cards", 6, 3.5,
     [](TestGame& game) {
         BoardPlayer player(game);
         if (!game.StartMatch() || !player.UntilAsked())
             return false;
         player.Mulligan({BoardPlayer::Input().Board().IntroSettings->CardsForMulligan[1]});
         return true;
     },
     [] { return BoardPlayer::Input().Hud().MulliganController->IsPhaseEnded(); }},
};

}  // namespace

TEST(Pauses, EndSoonerForWhoeverPressesOn) {
    for (const Pause& pause : Pauses) {
        for (bool isPatient : {true, false}) {
            TestGame game;
            ASSERT_TRUE(pause.Begin(game)) << pause.Name;
            const double begin = GameTime::ExactNow();
            EXPECT_TRUE(game.Until([&, frame = 0]() mutable {
                // Away from all controls.
                if (!isPatient && ++frame % 20 == 0)
                    game.PressAt(Vector2(30, 400));
                return pause.IsOver();
            }));
            const double seconds = GameTime::ExactNow() - begin;
            EXPECT_TRUE(isPatient ? seconds >= pause.Patient : seconds <= pause.Impatient)
                << pause.Name << ": " << seconds;
        }
    }
}
