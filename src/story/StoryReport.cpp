/*
 * Posts a step of the story and follows it until newer progress has arrived. The three factories
 * differ just in the service call that they hand to Send. Send gives that call two callbacks,
 * which move the shared report out of Waiting.
 */
#include "story/StoryReport.h"

#include "services/core/ServicesManager.h"
#include "services/features/progress/CampaignService.h"

template <class Post>
Ptr<StoryReport> StoryReport::Send(Post post) {
    // The callbacks capture this pointer by value, which keeps the report alive even if the caller
    // drops it before the answer.
    auto report = Make<StoryReport>();
    auto awaitList = [report](const std::vector<RewardDescription>& rewards) {
        report->_rewards = rewards;
        Ref<VantorServices::Campaign> service = ServicesManager::Instance()->Campaign;
        // The old list is remembered at the moment of asking, so that the callback can tell
        // whether another one has replaced it.
        service->Refresh([report, service, before = service->CampaignDatas()] {
            // Each list that arrives has records of its own, so a new one differs even when it says the same.
            bool hasList =
                service->Status() != PolledService::StatusType::FetchFailed && service->CampaignDatas() != before;
            report->_stage = hasList ? Stage::Confirmed : Stage::WithoutList;
        });
    };
    post(awaitList, [report](ResultCode code) {
        // The code is stored before the stage, because a report that counts as refused must
        // already be able to name its failure.
        report->_code = code;
        report->_stage = Stage::Refused;
    });
    return report;
}

Ptr<StoryReport> StoryReport::OfIntro(const StoryPlace& place, int32_t cinematicId) {
    // Capturing by reference is enough here, because Send calls this lambda before it returns.
    return Send([&](auto success, auto failure) {
        CampaignService::OnChapterIntroShown(place, cinematicId, success, failure);
    });
}

Ptr<StoryReport> StoryReport::OfEnding(const StoryPlace& place, int32_t cinematicId) {
    return Send([&](auto success, auto failure) {
        CampaignService::OnChapterEndingShown(place, cinematicId, success, failure);
    });
}

Ptr<StoryReport> StoryReport::OfChoice(const StoryPlace& place, const ChapterEvent& event, DialogueModalType type,
                                       int32_t choiceIndex) {
    return Send([&](auto success, auto failure) {
        CampaignService::OnChapterEventModalOptionChosen(place, event.ResourceId.Id, type, choiceIndex, success,
                                                         failure);
    });
}

// Flattens the rewards to one id for each open pass, in their given order. A campaign reward 7
// with pass 0 claimed and passes 1 and 2 open yields (7, 1) and (7, 2).
std::vector<RewardId> UnclaimedCampaignRewards(const std::vector<RewardDescription>& descriptions) {
    std::vector<RewardId> ids;
    for (const RewardDescription& reward : descriptions) {
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            if (reward.source == RewardSource::Campaign && !pass.claimed)
                ids.push_back({reward.rewardId, pass.rewardPassIndex});
        }
    }
    return ids;
}
