#include "modes/play/MatchSeekingWin.h"
#include "services/features/matches/Matching.h"
#include "tests/support/app/ModeJourneys.h"
#include "ui/settings/SettingsManager.h"

using namespace Journey;

TEST(Play, PracticeLeadsFromTheMenuIntoAMatch) {
    TestGame game;
    game.Press("_controls/_playBtn");
    game.Look("PlayFlow");
    game.Press("_soloModeItem");
    game.Look("SoloTiles");
    game.Press("Practice");
    game.Look("Difficulties");
    game.Press("_difficultyItemExpert");
    game.Look("PlayWin");
    EXPECT_EQ(game.TextOf("_modeText"), "Practice (Expert)");

    game.Press("PlayWins/_playBtn");
    ASSERT_TRUE(game.See("MatchSeekingWin"));
    EXPECT_FALSE(game.Find("_cancelSearchBtn"));
    game.Run(2.5);
    game.TakePicture("Reveal");
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    EXPECT_EQ(SettingsManager::Instance()->LastRetryMatchRequestData->AiDifficulty, AiDifficulty::Expert);
}

TEST(Play, TabsLeadToThePlayWindowAndBack) {
    TestGame game;
    PressAll(game, {"_soloBtn", "Practice"});
    game.Look("PracticeTab");
    PressAll(game, {"_difficultyItemNovice", "PlayWins/_backBtn"});
    EXPECT_TRUE(IsGone(game, "PlayWins/_playBtn"));
    game.Press("BarBack");
    ASSERT_TRUE(IsHome(game));

    // Versus opens casual play at once, and Back from there leads home.
    PressAll(game, {"_versusBtn", "PlayWins/_backBtn"});
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_controls/_playBtn", "_versusModeItem"});
    game.Look("VersusTiles");
    PressAll(game, {"VersusArena"});
    EXPECT_FALSE(HasDialog());
    Escape(game);
    Escape(game);
    EXPECT_TRUE(IsHome(game));
}
