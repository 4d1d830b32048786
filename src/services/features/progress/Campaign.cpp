/*
 * Fetches the player's story progress and reports to the backend what the player has done, then
 * fetches again so that the kept list follows what the backend decided. Calls without callbacks go
 * through PostAndRefresh, those that answer with rewards through PostStep. Both ask for a new list
 * only on ResultCode::Ok, and neither edits the list itself. When a new list arrives, OnDocument
 * tells the listeners, who read it from CampaignDatas.
 */
#include "services/features/progress/Campaign.h"

#include "services/core/PubSub.h"
#include "services/core/ServiceAction.h"
#include "services/core/ServicePlace.h"

static const ServicePlaceOf<VantorServices::Campaign> campaignPlace(ServiceEnum::Campaign, &ServicesManager::Campaign);

namespace {

struct CheckCampaignProgressRequest {
    DESCRIBED(CheckCampaignProgressRequest)

    int32_t campaignId = 0;
    bool isMastery = false;
};

struct DebugAddNextChapterRequest {
    DESCRIBED(DebugAddNextChapterRequest)

    int32_t campaignId = 0;
    int32_t actId = 0;
    bool isMastery = false;
};

// Filled by position in DebugAddNextEvent, so the order of the fields counts: two ids swapped here
// would still compile and send the wrong values.
struct DebugAddNextEventRequest {
    DESCRIBED(DebugAddNextEventRequest)

    int32_t campaignId = 0;
    int32_t actId = 0;
    int32_t chapterId = 0;
    bool isMastery = false;
};

// The answer to both calls that report a step of a story.
struct StoryStepResult : HTTPUtils::BaseResult {
    DESCRIBED(StoryStepResult, HTTPUtils::BaseResult)

    std::vector<RewardDescription> rewards;
};

DESCRIBE(CheckCampaignProgressRequest, campaignId, isMastery);
DESCRIBE(DebugAddNextChapterRequest, campaignId, actId, isMastery);
DESCRIBE(DebugAddNextEventRequest, campaignId, actId, chapterId, isMastery);
DESCRIBE(StoryStepResult, rewards);

}  // namespace

DESCRIBE(ListCampaignsResponse, campaignDatas);
DESCRIBE(SetChapterDialogStatusRequest, campaignId, actId, chapterId, cinematicId, isMastery, modalType, seen);
DESCRIBE(SetChapterEventChoiceRequest, campaignId, actId, chapterId, chapterEventId, isMastery, modalType, choiceType);

namespace VantorServices {

DESCRIBE(Campaign) {}

void Campaign::OnDocument() {
    PubSub::CreatePushNotification("campaigns_refresh");
}

void Campaign::CheckCampaignProgress(int32_t campaignId, bool isMastery) {
    PostAndRefresh("checkCampaignProgress", CheckCampaignProgressRequest{campaignId, isMastery});
}

void Campaign::DebugAddNextChapter(int32_t campaignId, int32_t actId, bool isMastery) {
    PostAndRefresh("debugAddNextChapter", DebugAddNextChapterRequest{campaignId, actId, isMastery});
}

void Campaign::DebugAddNextEvent(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery) {
    PostAndRefresh("debugAddNextEvent", DebugAddNextEventRequest{campaignId, actId, chapterId, isMastery});
}

template <class Body>
void Campaign::PostAndRefresh(const std::string& path, const Body& body) {
    // The lambda keeps a bare `this`, so the service has to outlive the call.
    Post(path, body, [this](const HTTPUtils::BaseResult& answer) {
        if (answer.resultCode == ResultCode::Ok)
            Refresh();
    });
}

// Here the caller hears of a failure before the player, in SetChapterEventChoice after the player. Both are meant.
void Campaign::SetChapterDialogStatus(const SetChapterDialogStatusRequest& shown, Success success, Failure failure) {
    // Wraps the caller's `failure`, which may be empty, in a lambda that never is, so PostStep can
    // call it unchecked.
    PostStep("setChapterDialogStatus", shown, std::move(success), [failure, this](ResultCode code) {
        if (failure)
            failure(code);
        ServiceAction::ReportFailure(*this);
    });
}

void Campaign::SetChapterEventChoice(const SetChapterEventChoiceRequest& choice, Success success, Failure failure) {
    PostStep("setChapterEventChoice", choice, std::move(success), [failure, this](ResultCode code) {
        ServiceAction::ReportFailure(*this);
        if (failure)
            failure(code);
    });
}

template <class Body>
void Campaign::PostStep(const std::string& path, const Body& body, Success success, Failure failed) {
    // Copies both callbacks, since the answer may come after this function has returned.
    Post(path, body, [=, this](const StoryStepResult& answer) {
        if (answer.resultCode != ResultCode::Ok)
            return failed(answer.resultCode);
        // Asked for before `success` runs, but that callback can't count on the new list yet:
        // "campaigns_refresh" announces it.
        Refresh();
        if (success)
            success(answer.rewards);
    });
}

}  // namespace VantorServices
