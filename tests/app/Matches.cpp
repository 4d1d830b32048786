#include <gtest/gtest.h>

#include "match/session/GameNetworkManager.h"
#include "tests/support/app/TestGame.h"

TEST(Matches, AreEnteredFromTheMenuAndAgainAfterARestart) {
    TestGame game;
    game.Look("Menu");
    ASSERT_TRUE(game.StartMatch());
    std::string match = GameNetworkManager::Instance()->MatchId();

    Ref<GameNetworkManager> before = GameNetworkManager::Instance();
    ServicesManager::RebootApplication();
    ASSERT_TRUE(game.Until([&] { return !before; }));
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    EXPECT_EQ(GameNetworkManager::Instance()->MatchId(), match);

    GameNetworkManager::Instance()->StopMatch();
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_TRUE(GameNetworkManager::Instance()->IsOutsideOfMatch());
}
