/*
 * Checks how the campaign service fetches progress and tells the backend about the steps of a
 * story. Replies are staged, so the tests control when a fetch or a step fails. They look at the
 * list the client keeps, the calls that went out, and the order in which callbacks and messages
 * reach the player. Steps go through static functions of CampaignService, while the state is read
 * from the signed-on services.
 */
#include "services/features/progress/Campaign.h"

#include <gtest/gtest.h>

#include "services/core/PubSub.h"
#include "services/features/progress/StoryPlace.h"
#include "tests/support/localserver/ClientWithBackend.h"

TEST(CampaignProgress, ArrivesWithAFetchAndStaysWhenOneFails) {
    ClientWithBackend client;
    // The replies are used in turn. Signing on fetches nothing, as the check after five seconds
    // shows, so the first refresh gets the list and the second the error.
    client.Http.Answer("GET", "/Campaigns/list",
                       {{.Body = R"({"campaignDatas": [{"campaignId": 5}]})"}, {.Status = 500}});
    int refreshes = 0;
    PubSub::AddPushHandler("campaigns_refresh", [&](auto&&...) { refreshes++; });
    auto campaign = client.SignOn().Campaign;
    client.Run(5);
    EXPECT_FALSE(campaign->IsReady());

    for (int fetch = 0; fetch < 2; fetch++) {
        campaign->Refresh();
        client.Run(1);
        EXPECT_TRUE(campaign->IsReady());
        EXPECT_EQ(campaign->CampaignDatas().size(), 1u);
        // Stays at 1 in the second round: the failed fetch keeps the old list and announces
        // nothing.
        EXPECT_EQ(refreshes, 1);
    }
    // Unlike a failed fetch, aborting does throw the list away.
    campaign->Abort();
    EXPECT_FALSE(campaign->IsReady());
    EXPECT_TRUE(campaign->CampaignDatas().empty());
}

TEST(CampaignProgress, StepsOfAStoryAreToldToTheBackend) {
    ClientWithBackend client;
    auto campaign = client.SignOn().Campaign;
    std::vector<std::string> heard;
    client.AnswerOnce("/Campaigns/setChapterDialogStatus", {.Body = R"({"rewards": [{"rewardId": 9}]})"});
    CampaignService::OnChapterEndingShown({1, 2, 3, true}, 4,
                                          [&](const std::vector<RewardDescription>& rewards) {
                                              heard.push_back("reward " + std::to_string(rewards.at(0).rewardId));
                                              // The reward is handed over before the progress has
                                              // been fetched anew. That fetch follows by itself,
                                              // so the service is ready after the run.
                                              EXPECT_FALSE(campaign->IsReady());
                                          },
                                          {});
    client.Run(1);
    EXPECT_TRUE(campaign->IsReady());
    EXPECT_EQ(client.Calls(EndpointType::Campaigns, "setChapterDialogStatus").at(0),
              JsonValue::Parse(R"({"campaignId": 1, "actId": 2, "chapterId": 3, "cinematicId": 4, "isMastery": true,
                                   "modalType": 2, "seen": true})"));
    EXPECT_EQ(heard, std::vector<std::string>{"reward 9"});

    // The backend counts choices from 1: indexes 0, 1 and 2 become 1, 2 and 3. Those outside the
    // range, 3 and -1, are sent as 1.
    for (int32_t index : {0, 1, 2, 3, -1})
        CampaignService::OnChapterEventModalOptionChosen({1, 2, 3}, 4, DialogueModalType::Intro, index, {}, {});
    client.Run(1);
    std::vector<int64_t> choices;
    for (const JsonValue& call : client.Calls(EndpointType::Campaigns, "setChapterEventChoice"))
        choices.push_back(call["choiceType"].AsInt());
    EXPECT_EQ(choices, (std::vector<int64_t>{1, 2, 3, 1, 1}));
}

TEST(CampaignProgress, FailedStepsAreReportedInTheirOrder) {
    ClientWithBackend client;
    client.SignOn();
    // The player's messages and the codes from note go into this same list, which is what makes
    // their order visible.
    auto& seen = client.Player.Seen;
    seen.clear();
    auto note = [&](ResultCode code) { seen.push_back(ToString(code)); };
    client.Http.Answer("POST", "/Campaigns/setChapterDialogStatus", {.Body = R"({"resultCode": 3})"});
    // Stays in place for both choices made below, not just for one.
    client.Http.Answer("POST", "/Campaigns/setChapterEventChoice", {.Body = R"({"resultCode": 3})"});

    CampaignService::OnChapterIntroShown({1, 2, 3}, 4, {}, note);
    client.Run(1);
    // For a shown dialog the caller hears of the failure before the player does. For a chosen
    // option, below, it is the other way round.
    EXPECT_EQ(seen, (std::vector<std::string>{"InternalError", "unavailable Campaign"}));
    seen.clear();
    CampaignService::OnChapterEventModalOptionChosen({1, 2, 3}, 4, DialogueModalType::Intro, 0, {}, note);
    client.Run(1);
    EXPECT_EQ(seen, (std::vector<std::string>{"unavailable Campaign", "InternalError"}));
    seen.clear();
    // Without a callback for failures the step must still fail quietly and tell the player.
    CampaignService::OnChapterEventModalOptionChosen({1, 2, 3}, 4, DialogueModalType::Intro, 0, {}, {});
    client.Run(1);
    EXPECT_EQ(seen, std::vector<std::string>{"unavailable Campaign"});
}
