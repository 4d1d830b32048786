/*
 * Drives a test client into a match, or up to the point of entering one, and checks what is left
 * behind afterwards. Each test steps its own TestGame until a scene or state is reached, and only
 * then looks at GameNetworkManager, the log or the screen.
 */
#include <gtest/gtest.h>

#include "match/session/GameNetworkManager.h"
#include "tests/support/app/Journey.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/loading/LoadingWin.h"

TEST(Matches, AreEnteredFromTheMenuAndAgainAfterARestart) {
    TestGame game;
    game.Look("Menu");
    ASSERT_TRUE(game.StartMatch());
    std::string match = GameNetworkManager::Instance()->MatchId();

    // This reference turns empty once the restart has destroyed the old manager. Without waiting
    // for that, the old board could still be active and satisfy Reach at once.
    Ref<GameNetworkManager> before = GameNetworkManager::Instance();
    ServicesManager::RebootApplication();
    ASSERT_TRUE(game.Until([&] { return !before; }));
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    EXPECT_EQ(GameNetworkManager::Instance()->MatchId(), match);

    GameNetworkManager::Instance()->StopMatch();
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_TRUE(GameNetworkManager::Instance()->IsOutsideOfMatch());
}

TEST(Matches, BeginAtOnceWhenALoadingScreenIsThere) {
    TestGame game;
    const LoadingScreenRequest clear("Test", {.HasClearBg = true});
    GameNetworkManager::Instance()->LoadGameBoardDelegate();
    ASSERT_TRUE(game.Until([] { return TestGame::CurrentState() == "ExitState"; }));
    game.Run(0.1);
    // There is none here, so this tells when it would begin.
    EXPECT_TRUE(game.HasLogged("Failed to enter game scene"));
    EXPECT_TRUE(LoadingScreenManager::Instance()->LoadingWin()->HidesAll());
}

TEST(Matches, OneThatIsOlderThanTheClientOpensNoChoiceOfADeckAfterwards) {
    TestGame game;
    JsonValue request = game.CallAs(game.Ouid, EndpointType::Matching, "reserve", {});
    // The answer to reserve is itself filled in and sent as the body of add, so the match is on
    // the backend before the client restarts.
    request.Set("deckId", 1).Set("matchMode", static_cast<int>(MatchMode::PracticeBattle)).Set("aiDifficulty", 1);
    game.CallAs(game.Ouid, EndpointType::Matching, "add", request);
    ServicesManager::RebootApplication();
    ASSERT_TRUE(game.Reach(GameNetworkManager::MatchScene));
    GameNetworkManager::Instance()->PlayerExitGameRequested();
    ASSERT_TRUE(Journey::PressOnUntil(game, "_controls/_playBtn"));
    game.Run(2);
    EXPECT_FALSE(game.Find("PlayWins/_backBtn"));
}
