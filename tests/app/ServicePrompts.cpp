#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "services/core/ErrorDialogs.h"
#include "tests/support/app/TestGame.h"

TEST(ServicePrompts, AreTheGamesOwnOnTheBoardToo) {
    TestGame game;
    Scenes::Load("QRGameBoard");
    ASSERT_TRUE(game.Until([] { return Scenes::Active() == "QRGameBoard"; }));
    ShowError(ResultCode::InternalError, "anywhere");
    EXPECT_TRUE(game.See("_genericTopBodyText"));
}
