#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/features/progress/CampaignProgress.h"
#include "services/features/progress/RewardRecords.h"

struct ListCampaignsResponse : HTTPUtils::BaseResult {
    DESCRIBED(ListCampaignsResponse, HTTPUtils::BaseResult)

    UserCampaigns campaignDatas;
};

// An intro or ending that the player has been shown.
struct SetChapterDialogStatusRequest {
    DESCRIBED(SetChapterDialogStatusRequest)

    int32_t campaignId = 0;
    int32_t actId = 0;
    int32_t chapterId = 0;
    int32_t cinematicId = 0;
    bool isMastery = false;
    IDialogModalType modalType = IDialogModalType::None;
    bool seen = true;
};

// What the player has answered in the dialogue of a chapter event.
struct SetChapterEventChoiceRequest {
    DESCRIBED(SetChapterEventChoiceRequest)

    int32_t campaignId = 0;
    int32_t actId = 0;
    int32_t chapterId = 0;
    int32_t chapterEventId = 0;
    bool isMastery = false;
    IDialogModalType modalType = IDialogModalType::None;
    IUserCampaignChoice choiceType = IUserCampaignChoice::None;
};

namespace VantorServices {

// Fetches the player's progress in the stories. `::Campaign` is a story itself, as content has it, and CampaignService
// joins the two.
class Campaign : public BaseServicesFetch<ListCampaignsResponse> {
    DESCRIBED(Campaign, PolledService)

public:
    // Empty until the service is ready. "campaigns_refresh" tells of each new one.
    const UserCampaigns& CampaignDatas() const { return _document.campaignDatas; }

    // Lets the backend unlock what the player has earned.
    void CheckCampaignProgress(int32_t campaignId, bool isMastery = false);

    // What the player has seen and answered. The list changes with the fetch that follows. Callbacks may be empty.
    using Success = std::function<void(const std::vector<RewardDescription>& rewards)>;
    using Failure = std::function<void(ResultCode code)>;
    void SetChapterDialogStatus(const SetChapterDialogStatusRequest& shown, Success success, Failure failure);
    void SetChapterEventChoice(const SetChapterEventChoiceRequest& choice, Success success, Failure failure);

    // For testers: complete what is open, and go on.
    void DebugAddNextChapter(int32_t campaignId, int32_t actId, bool isMastery);
    void DebugAddNextEvent(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery);

private:
    std::string GetUrlPath() const override { return "list"; }
    void OnDocument() override;
    // The caller doesn't learn how the call ends.
    template <class Body>
    void PostAndRefresh(const std::string& path, const Body& body);
    template <class Body>
    void PostStep(const std::string& path, const Body& body, Success success, Failure failed);
};

}  // namespace VantorServices
