/*
 * Finds the puzzle campaign and judges whether the player may play one of its acts.
 * FindCampaignToOpen gives an id, or 0 when nothing can be opened; Judge takes a campaign and an
 * act and tells ownership or a fault. Content comes from the game's configuration, ownership from
 * the campaign service.
 */
#include "modes/landing/Puzzles.h"

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "menu/DemoMode.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/CampaignService.h"

// The first campaign marked as a puzzle wins, and 0 stands for none.
int32_t Puzzles::FindCampaignId() {
    for (const Ptr<Campaign>& campaign : GameManager::Instance().Config->Campaigns) {
        if (campaign->IsPuzzle)
            return campaign->ResourceId.Id;
    }
    return 0;
}

int32_t Puzzles::FindCampaignToOpen(const std::string& caller) {
    if (RefusesInDemo())
        return 0;
    if (!Services().Campaign->IsReady()) {
        Log::Info(caller + ".HandleOnPuzzles() campaign service not ready");
        return 0;
    }
    const int32_t id = FindCampaignId();
    if (id == 0)
        Log::Error(caller + ".handleOnPuzzles() failed to find any puzzle campaign content with IsPuzzle flag");
    return id;
}

Puzzles::Verdict Puzzles::Judge(const std::string& caller, int32_t campaignId, int32_t actId) {
    auto fault = [&](const std::string& text) { return Verdict{.Fault = Format(text, campaignId, actId)}; };
    // Ownership is asked first: a player without the campaign gets an empty verdict, not a fault,
    // even if its content is missing too.
    Ptr<IUserCampaignData> owned = CampaignService::GetUserCampaignData(campaignId);
    if (!owned)
        return {};
    Ptr<Campaign> campaign = FindById(GameManager::Instance().Config->Campaigns, campaignId);
    if (!campaign)
        return fault(caller + ".OnPuzzlePicked() failed to find cmapaign content with id:{0}");
    Ptr<Act> act = FindById(campaign->Acts, actId);
    if (!act)
        return fault(caller + ".OnPuzzlePicked() failed to find puzzle act content with campaignId:{0}, actId:{1}");
    // Mastery entries do not count, so an act the player has only as mastery is not owned.
    if (std::ranges::none_of(owned->actData, [&](const auto& each) { return each.actId == actId && !each.isMastery; }))
        return {};
    if (act->Chapters.empty())
        return fault(
            "OnPuzzlePicked() can't find puzzle chapter when act content has <1 chapters with campaignId:{0}, "
            "actId:{1}");
    return {.IsOwned = true};
}
