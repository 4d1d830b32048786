/*
 * Tests how rewards are claimed, listed and awaited after a match, and how the daily rewards
 * follow the calendar. Claiming is the common start of the scripted tests: it loads one reward
 * with three parts and notes what each claim brought. Claims are sent one at a time, so the tests
 * script the answers in that order and check both the number of requests and the order of the
 * callbacks. The last two tests use the rules of the local backend, the final one with a clock
 * that is moved past midnight and into a new month.
 */
#include "services/features/progress/Rewards.h"

#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/PendingRewards.h"
#include "services/core/PubSub.h"
#include "services/features/progress/DailyRewards.h"
#include "services/features/shop/Packages.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/ClientWithBackend.h"

using Texts = std::vector<std::string>;

namespace {

// Part 0 is already claimed, part 1 comes in a container and part 2 has none. So two parts are
// open, and only part 2 can be claimed without a container.
constexpr const char* ThreeParts = R"({"rewards": [{"rewardId": 5, "rewardPasses": [
    {"rewardPassIndex": 0, "claimed": true}, {"rewardPassIndex": 1, "rewardContainerType": 2},
    {"rewardPassIndex": 2}]}]})";

// What each claim has brought, or "none".
struct Claiming : ClientWithBackend {
    Ref<Rewards> Service;
    Texts Heard;

    // The list is scripted before the sign-on, and no test needs to refresh: the sign-on alone
    // brings the rewards within this Run.
    Claiming() {
        Http.Answer("GET", "/Rewards/list", {.Body = ThreeParts});
        Service = SignOn().Rewards;
        Run(1);
        // The questions of the sign-on.
        Player.Seen.clear();
    }
    // Claims part 0 of the given reward. The service doesn't need to have it in its list: the
    // tests use 1, 2 and 3, while the list holds only 5.
    void Claim(int64_t reward) {
        Service->AcceptReward({{reward, 0}}, [this](const auto& results) {
            Heard.push_back(results ? std::to_string(results->at(0).gold) : "none");
        });
    }
};

}  // namespace

TEST(Rewards, AreClaimedOneAfterAnother) {
    Claiming test;
    test.Http.Answer("POST", "/Rewards/acceptReward",
                     {{.Body = R"({"results": [{"gold": 10}]})"},
                      {.Body = R"({"resultCode": 3})"},
                      {.Body = R"({"results": [{"gold": 30}]})"}});
    for (int64_t reward : {1, 2, 3})
        test.Claim(reward);
    // Three claims were made but one request is out. The others wait for its answer.
    EXPECT_EQ(test.Calls(EndpointType::Rewards, "acceptReward").size(), 1u);
    test.Run(1);
    EXPECT_EQ(test.Heard, (Texts{"10", "none", "30"}));
    EXPECT_EQ(test.Player.Seen.back(), "unavailable Rewards");
    EXPECT_EQ(test.Calls(EndpointType::Rewards, "acceptReward").at(2),
              JsonValue::Parse(R"({"lang": "en_US", "rewards": [{"rewardId": 3, "passIndex": 0}]})"));
}

TEST(Rewards, FailTogetherWhenTheLineIsDown) {
    Claiming test;
    // One after another, each claim would take half a minute to fail.
    test.Http.Answer("POST", "/Rewards/acceptReward", {.Status = 0});
    for (int64_t reward : {1, 2, 3})
        test.Claim(reward);
    // Long enough for one request to run out of time, but not for three in a row, so the waiting
    // claims have to fail along with the first.
    test.Run(31);
    EXPECT_EQ(test.Heard, (Texts{"none", "none", "none"}));
    // One message for the player, not one for each claim.
    EXPECT_EQ(test.Player.Seen, Texts{"unavailable Rewards"});
}

TEST(Rewards, BringNothingWhenTheirClaimsAreGivenUp) {
    Claiming test;
    test.Http.Answer("POST", "/Rewards/acceptReward", {.Status = 0});
    for (int64_t reward : {1, 2, 3})
        test.Claim(reward);
    // Giving up answers every waiting claim, so no caller is left hanging, but the player gets no
    // message because nothing went wrong.
    test.Service->Abort();
    test.Run(1);
    EXPECT_EQ(test.Heard, (Texts{"none", "none", "none"}));
    EXPECT_TRUE(test.Player.Seen.empty());
}

TEST(Rewards, AreClaimedOnceHoweverManyAskForThem) {
    Claiming test;
    test.Http.Answer("POST", "/Rewards/acceptReward", {.Body = "{}"});
    int answers = 0;
    test.Service->AcceptReward({{5, 2}}, [&](const auto&) { answers++; });
    // The only part without a container is already being claimed. This call has to wait for that
    // claim instead of sending another, and both callbacks still run.
    test.Service->AcceptAllNoneContainerRewards([&] { answers++; });
    test.Run(1);
    EXPECT_EQ(answers, 2);
    EXPECT_EQ(test.Calls(EndpointType::Rewards, "acceptReward").size(), 1u);
}

TEST(Rewards, LeaveTheListOnceTheyAreClaimed) {
    Claiming test;
    test.Http.Answer("POST", "/Rewards/acceptReward", {.Body = "{}"});
    // No new list can come, so the service must take the claimed parts out by itself.
    test.Http.Answer("GET", "/Rewards/list", {.Status = 0});
    test.Service->AcceptReward({{5, 1}}, [](const auto&) {});
    test.Run(1);
    // The reward stays as long as part 2 is open, and goes once that is claimed too.
    EXPECT_EQ(test.Service->RewardDescriptions().size(), 1u);
    test.Service->AcceptReward({{5, 2}}, [](const auto&) {});
    test.Run(1);
    EXPECT_TRUE(test.Service->RewardDescriptions().empty());
}

TEST(Rewards, WithoutAContainerAreClaimedTogether) {
    Claiming test;
    test.Http.Answer("POST", "/Rewards/acceptReward", {.Body = "{}"});
    int answers = 0;
    test.Service->AcceptAllNoneContainerRewards([&] {
        answers++;
        // A reward may bring packages, so they have to be loaded before the caller is told that
        // the claims are done.
        EXPECT_TRUE(ServicesManager::Instance()->Packages->IsReady());
    });
    test.Run(1);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(test.Calls(EndpointType::Rewards, "acceptReward").at(0)["rewards"],
              JsonValue::Parse(R"([{"rewardId": 5, "passIndex": 2}])"));

    // After Abort there is nothing left to claim. The callback then runs at once, as no Run
    // follows before the count is checked.
    test.Service->Abort();
    test.Service->AcceptAllNoneContainerRewards([&] { answers++; });
    EXPECT_EQ(answers, 2);
}

TEST(Rewards, OfAMatchAreAwaitedForFiveSeconds) {
    struct Case {
        const char* Notice;
        bool IsWaiting;
        bool HasHeard;
    };
    // The waiting is for match "new". News of "old" is ignored. News that there are no rewards
    // ends the waiting at once, while news of rewards keeps it up until they have been fetched,
    // which the Run(1) below allows for.
    const Case cases[] = {{R"({"matchId": "old", "receivedRewards": true})", true, false},
                          {R"({"matchId": "new", "receivedRewards": false})", false, true},
                          {R"({"matchId": "new", "receivedRewards": true})", true, true}};
    for (const Case& row : cases) {
        Claiming test;
        EXPECT_FALSE(test.Service->WaitingOnMatchRewards());
        test.Service->SetCurrentMatchIdForRewards("new");
        EXPECT_TRUE(test.Service->WaitingOnMatchRewards());
        PubSub::CallHandlers("matchrewards", row.Notice);
        EXPECT_EQ(test.Service->WaitingOnMatchRewards(), row.IsWaiting) << row.Notice;
        EXPECT_EQ(test.Service->ReceivedPushNotification(), row.HasHeard) << row.Notice;
        test.Run(1);
        EXPECT_EQ(test.Service->WaitingOnMatchRewards(), !row.HasHeard) << row.Notice;
        test.Run(5);
        // The news may be lost, so the client asks.
        EXPECT_EQ(test.Service->WaitingOnMatchRewards(), !row.HasHeard);
        // Without news the waiting still holds after 1 + 5 seconds and ends within the next one.
        test.Run(1);
        EXPECT_FALSE(test.Service->WaitingOnMatchRewards());
        // True even if no push came: running out of time sets it as well, and only the log tells
        // the two apart.
        EXPECT_TRUE(test.Service->ReceivedPushNotification());
        EXPECT_EQ(test.HasLogged("Timeout on match reward wait"), !row.HasHeard);
    }
}

TEST(Rewards, OfTheLocalBackendEndUpInTheAccount) {
    ClientWithBackend client;
    BackendCalls::AsOperator(client.Backend, "grant", JsonValue().Set("tester", true).Set("unlocked", true));
    ServicesManager& services = client.SignOn();
    LocalServer::Possessions owned(client.Backend, services.AuthData()->ouid);
    services.Rewards->DebugGiveTestRewards(Rewards::DebugTestRewardsType::PACKS);
    client.Run(1);
    int64_t reward = services.Rewards->RewardDescriptions().at(0).rewardId;
    // The account may already own such packs, so the test compares with the number from before.
    int64_t packs = owned.Packages("cardpack_core");
    services.Rewards->AcceptReward({{reward, 0}},
                                   [](const auto& results) { EXPECT_EQ(results->at(0).items.at(0).type, "bundle"); });
    client.Run(1);
    EXPECT_EQ(owned.Packages("cardpack_core"), packs + 5);
    EXPECT_TRUE(services.Rewards->RewardDescriptions().empty());

    // This reward is put straight into the account, so the client doesn't know of it until the
    // Refresh.
    LocalServer::PendingRewards::Add(client.Backend, services.AuthData()->ouid,
                                     LocalServer::PendingRewards::Source::Quest, {{.bundleKey = "quest_gold_50"}});
    services.Rewards->Refresh();
    client.Run(1);
    int32_t gold = 0;
    services.Rewards->AcceptReward({{services.Rewards->RewardDescriptions().at(0).rewardId, 0}},
                                   [&](const auto& results) { gold = results->at(0).gold; });
    client.Run(1);
    EXPECT_EQ(gold, 50);
}

TEST(DailyRewards, ComeOnceADayAndAnewEachMonth) {
    ClientWithBackend client;
    // The clock is set to half an hour before midnight on 30 May. One more day is left in the
    // month, so the first midnight changes the day only and the second one the month as well.
    DateTime::AdvanceForTest(DateTime::FromDate(2027, 5, 30, 23, 30) - DateTime::UtcNow());
    auto service = client.SignOn().DailyRewards;
    client.Run(1);
    ASSERT_TRUE(service->IsReady());
    EXPECT_FALSE(service->RewardDescriptions().at(0).delivered);

    Texts heard;
    auto hear = [&](const std::optional<DailyRewards::AcceptRewardResult>& result) {
        heard.push_back(result ? "gold " + std::to_string(result->gold) : "none");
    };
    service->AcceptReward(hear);
    // The first claim is still under way, so this one is answered at once with nothing. That is
    // why "none" is heard before the gold.
    service->AcceptReward(hear);
    client.Run(1);
    EXPECT_EQ(heard, (Texts{"none", "gold 25"}));
    EXPECT_TRUE(service->RewardDescriptions().at(0).deliveredToday);
    service->AcceptReward(hear);
    client.Run(1);
    EXPECT_EQ(heard.back(), "none");
    EXPECT_EQ(client.Player.Seen.back(), "unavailable DailyRewards");

    // Past midnight, without a sign-on or a new visit to the menu.
    client.SetClocksForward(2400);
    client.Run(0.1);
    // The reward stays delivered but is no longer today's. The service has to notice the change of
    // day itself, since the test asks for no refresh.
    EXPECT_TRUE(service->RewardDescriptions().at(0).delivered);
    EXPECT_FALSE(service->RewardDescriptions().at(0).deliveredToday);

    // Now it is 1 June, and the rewards start over from the first.
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    service->ClearRewardDescriptions();
    EXPECT_FALSE(service->IsReady());
    // The test only clears the list. The service fetches the new one on its own while the client
    // runs.
    client.Run(4);
    EXPECT_FALSE(service->RewardDescriptions().at(0).delivered);
}
