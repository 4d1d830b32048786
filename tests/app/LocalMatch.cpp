/*
 * Lets a tester's client host its own match twice in a row, though its port is taken and the
 * stored deck is empty or cannot be read.
 */
#include <gtest/gtest.h>

#include "base/Preferences.h"
#include "engine/input/InputEvents.h"
#include "match/protocol/TcpNetworkServer.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/TestGame.h"

TEST(LocalMatch, IsHostedTwiceAlsoWithItsPortTakenAndABrokenDeck) {
    // Lives until the end of the test, so the port stays taken for both matches.
    std::optional<TcpNetworkServer> other;
    try {
        constexpr int PortOfOwnMatches = 4001;
        other.emplace("127.0.0.1", PortOfOwnMatches);
    } catch (const std::runtime_error&) {
        // Somebody else has taken it, which serves as well.
    }
    TestGame game({.IsTester = true});
    for (const char* stored : {"", "{broken"}) {
        Preferences::SetText("StandardDeck", stored);
        ASSERT_TRUE(game.See("_playBtn"));
        game.Run(1);
        // The testers' keys for a match that this client hosts itself.
        for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp}) {
            for (Key key : {Key::LeftControl, Key::G})
                InputEvents::Add({.Kind = kind, .Key = key});
            game.Step();
        }
        ASSERT_TRUE(game.Reach(GameNetworkManager::MatchScene));
        EXPECT_TRUE(GameNetworkManager::Instance()->GetLocalPlayerNetId().IsValid());
        GameNetworkManager::Instance()->StopMatch();
        ASSERT_TRUE(game.Reach("MainMenu"));
    }
}
