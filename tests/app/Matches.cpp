#include <gtest/gtest.h>

#include "app/InitializationState.h"
#include "engine/Scenes.h"
#include "match/session/GameNetworkManager.h"
#include "services/features/matches/Matching.h"
#include "tests/support/localserver/TwoPlayers.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"
#include "ui/settings/SettingsManager.h"

namespace {

class Matches : public testing::Test {
protected:
    // While the backend's matches go on.
    bool Reach(const std::function<bool()>& isSo) {
        return client.RunUntil([&] {
            client.Backend.Update();
            return isSo();
        });
    }
    bool ReachMenu() {
        return Reach([] {
            return Scenes::Active() == "MainMenu" && !InitializationState::IsIniting() &&
                   SceneObject::Find("StartMenu");
        });
    }
    // Listens as the board will, once the match's scene is there.
    bool ReachBoard() {
        bool isHere = false;
        bool hasBoard = false;
        return Reach([&] {
            auto screen = SceneObject::Find("MatchNetworkClient");
            if (screen && !hasBoard) {
                hasBoard = true;
                screen->GetComponent<MatchNetworkClient>()->OnBoardHistory.Add([&](auto&&) { isHere = true; });
            }
            return isHere;
        });
    }

    // Mia plays.
    TwoPlayers client;
};

}  // namespace

TEST_F(Matches, AreEnteredFromTheMenuAndAgainAfterARestart) {
    Scenes::Load("MainMenu");
    ASSERT_TRUE(ReachMenu());
    ServicesManager::Instance()->Matching->MatchRequestAdd(1, 0, MatchType::Solo, MatchMode::PracticeBattle,
                                                           IAiDifficulty::Novice, {}, "na", 7, 0, "", false,
                                                           [](auto&&) {});
    ASSERT_TRUE(ReachBoard());
    EXPECT_EQ(Scenes::Active(), "QRGameBoard");
    auto isCovered = [] { return LoadingScreenManager::Instance()->LoadingWin()->Object().IsActive(); };
    EXPECT_TRUE(isCovered());
    std::string match = GameNetworkManager::Instance()->MatchId();

    Ref<GameNetworkManager> before = GameNetworkManager::Instance();
    ServicesManager::RebootApplication();
    ASSERT_TRUE(Reach([&] { return !before; }));
    ASSERT_TRUE(ReachBoard());
    EXPECT_EQ(GameNetworkManager::Instance()->MatchId(), match);
    // Pictures of gamepad buttons wait for this.
    EXPECT_FALSE(SettingsManager::IsContentComing());
    GameNetworkManager::Instance()->OnReadyToShowPlaymat();
    EXPECT_TRUE(Reach([&] { return !isCovered(); }));

    GameNetworkManager::Instance()->StopMatch(false);
    EXPECT_TRUE(ReachMenu());
    EXPECT_TRUE(GameNetworkManager::Instance()->IsOutsideOfMatch());
    // There are no bundles here.
    client.TakeErrors();
}
