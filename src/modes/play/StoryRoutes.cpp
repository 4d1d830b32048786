/*
 * Leads from a picked story or act of puzzles either into `StoryState` or to the shop. A pick is
 * refused in a demonstration, then closes the play flow window, and then needs the player's
 * progress, which tells what is owned. If the shop opens instead, a callback waits for it to close
 * and brings the picker back, provided that the player is still on a screen for it. Which campaign
 * to enter is not passed along but is kept by `StoryState`, so it has to be set before the change
 * of state.
 */
#include "modes/play/StoryRoutes.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "menu/DemoMode.h"
#include "menu/StateMachine.h"
#include "modes/landing/Puzzles.h"
#include "modes/play/PlayFlowWin.h"
#include "modes/play/PlayRoutes.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Campaign.h"
#include "services/features/progress/CampaignService.h"
#include "store/shop/PurchaseController.h"
#include "story/StoryState.h"

namespace {

const std::vector<Ptr<Campaign>>& Campaigns() {
    return GameManager::Instance().Config->Campaigns;
}

bool IsProgressKnown() {
    return Services().Campaign->IsReady();
}

// The warning is logged in any case, but the choice of modes appears only in the main menu, so
// that it doesn't cover another screen.
void FallBackToModeSelect(const std::string& warning) {
    Log::Warning(warning);
    if (PlayRoutes::IsInMainMenu())
        PlayRoutes::ShowPlayFlowWin(&PlayFlowWin::ShowPlayModeSelect);
}

// True while the player is on a screen that has the picker.
bool MayShowPickerAgain(const char* handler, const char* picker) {
    auto screen = StateMachine::Current();
    // The player may have moved on while the shop was open. So the screen has to be the current
    // one still, and be either the main menu or one under the solo tab.
    if (screen && screen->IsCurrent() &&
        (PlayRoutes::IsInMainMenu() || screen->Look().Tab == MainMenuNavData::Id::Solo))
        return true;
    Log::Info(Format("MainMenu.{0}() currentState:{1}, IsExiting:{2}, not re-showing {3} picker UI", handler,
                     screen ? screen->Name() : "", screen && screen->IsExiting, picker));
    return false;
}

void OnStoryPurchasePickerClose() {
    if (MayShowPickerAgain("OnStoryPurchasePickerClose", "story"))
        PlayRoutes::ShowPlayFlowWin(&PlayFlowWin::ShowStorySelect);
}

// Runs whether or not something was bought. It looks up the owned data anew, because the picker of
// puzzles is built from it, and gives up with a warning if there is none.
void OnPuzzlePurchasePickerClose() {
    if (!MayShowPickerAgain("OnPuzzlePurchasePickerClose", "puzzle") || !IsProgressKnown())
        return;
    auto giveUp = [](const std::string& reason) { Log::Warning("MainMeun.OnPuzzlePurchasePickerClose() " + reason); };
    const int32_t id = Puzzles::FindCampaignId();
    if (id == 0)
        return giveUp("failed to find any campaign content IsPuzzle");
    Ptr<IUserCampaignData> owned = CampaignService::GetUserCampaignData(id);
    if (!owned)
        return giveUp(Format("CampaignService refresh callback failed to find any puzzle UserCampaignData id:{0}", id));
    PlayRoutes::ShowPlayFlowWin([owned](PlayFlowWin& window) { window.ShowPuzzleSelect(owned); });
}

// `onPickerClosed` is used only when the shop opens. It is empty for a story that was opened
// without a picker.
void HandleOnStoryPickedInternal(int32_t storyCampaignId, std::function<void()> onPickerClosed) {
    // Comes before the window is hidden, so a refusal leaves the picker open.
    if (RefusesInDemo())
        return;
    PlayRoutes::HidePlayFlowWin();
    if (!IsProgressKnown())
        return;
    // Having data for the campaign counts as owning it.
    if (!StoryRoutes::EnterOrOffer(storyCampaignId, bool(CampaignService::GetUserCampaignData(storyCampaignId))))
        PurchaseController::Instance()->WhenClosed(std::move(onPickerClosed));
}

}  // namespace

// The request for the state names no campaign, so the caller must have selected one before. The
// answer tells the caller whether to wait for the shop to close.
bool StoryRoutes::EnterOrOffer(int32_t campaignId, bool isOwned) {
    if (isOwned)
        StateMachine::GoTo({"StoryState"});
    else
        PurchaseController::Instance()->OpenPurchasePicker(StoreOpenRequest::GetStoryRequest(campaignId));
    return isOwned;
}

void StoryRoutes::HandleOnStoryPicked(int32_t storyCampaignId) {
    HandleOnStoryPickedInternal(storyCampaignId, &OnStoryPurchasePickerClose);
}

// There is no picker here that could have selected the campaign, so this does it first.
void StoryRoutes::Open(int32_t campaignId) {
    StoryState::SetSelectedCampaignId(campaignId);
    HandleOnStoryPickedInternal(campaignId, {});
}

void StoryRoutes::HandleOnQuellinStoryPicked() {
    // The name of the campaign `Quellin` has that key.
    auto campaign = std::ranges::find(Campaigns(), "story.ostrevane.name",
                                      [](const Ptr<Campaign>& each) { return each->DisplayNameKey.RawKey; });
    // The search goes by the key of the name and not by an id, so a campaign whose key changes is
    // no longer found and nothing opens.
    if (campaign == Campaigns().end())
        return Log::Error("Could not find story.ostrevane.name in campaigns.");
    Open((*campaign)->ResourceId.Id);
}

void StoryRoutes::ContinueCampaign(int32_t campaignId, int32_t actId) {
    Ptr<Campaign> campaign = FindById(Campaigns(), campaignId);
    if (!campaign)
        return Log::Error(Format("HandleOnQuickplay() failed to find campaign content with id:{0}", campaignId));
    StoryState::SetSelectedCampaignId(campaignId);
    // Only puzzles have an act to choose. For a story the selected act stays as it was.
    if (campaign->IsPuzzle)
        StoryState::SetSelectedActId(actId);
    StateMachine::GoTo({"StoryState"});
}

void StoryRoutes::HandleOnPuzzlePicked(int32_t campaignId, int32_t actId) {
    if (RefusesInDemo())
        return;
    PlayRoutes::HidePlayFlowWin();
    if (!IsProgressKnown())
        return FallBackToModeSelect(
            "MainMenu.HandleOnPuzzlePicked() campaign service is not ready yet, can't go into puzzle map.");
    // The verdict carries both a fault, which is the text to log, and the ownership. The fault has
    // to be checked first.
    const Puzzles::Verdict verdict = Puzzles::Judge("MainMenu", campaignId, actId);
    if (!verdict.Fault.empty())
        return FallBackToModeSelect(verdict.Fault);
    if (!EnterOrOffer(campaignId, verdict.IsOwned))
        PurchaseController::Instance()->WhenClosed(&OnPuzzlePurchasePickerClose);
}
