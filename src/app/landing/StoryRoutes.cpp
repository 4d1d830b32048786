/*
 * Leads from the story and puzzle pickers to the StoryState, or to the purchase picker when the
 * player lacks the campaign. Both ways hide the play flow window, make sure that campaign progress
 * is known, then check for ownership. Progress that isn't ready leads back to the mode selection.
 * When a purchase picker closes, its handler first cleans up through MayShowPickerAgain and then
 * shows the list that the player came from, if the menu is still the right place for it.
 */
#include <algorithm>

#include "app/landing/MainMenu.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "modes/landing/Puzzles.h"
#include "modes/play/PlayFlowWin.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Campaign.h"
#include "services/features/progress/CampaignService.h"
#include "store/shop/StoreOpenRequest.h"
#include "story/StoryState.h"

// Returns a reference to the one list in the configuration. HandleOnQuellinStoryPicked compares
// iterators from separate calls, which copies would make invalid.
static const std::vector<Ptr<Campaign>>& Campaigns() {
    return GameManager::Instance().Config->Campaigns;
}

static bool IsProgressKnown() {
    return ServicesManager::Instance()->Campaign->IsReady();
}

void MainMenu::FallBackToModeSelect(const std::string& warning) {
    Log::Warning(warning);
    // The warning is logged in any case, but the window opens only if the player is still on this
    // menu and not in another state.
    if (CurrentStateName() == Name())
        ShowPlayFlowWin(&PlayFlowWin::ShowPlayModeSelect, false);
}

// More than a question: it also ends the purchase picker's subscription and substate, so close
// handlers have to call it even when they show nothing afterwards.
bool MainMenu::MayShowPickerAgain(const char* handler, const char* picker) {
    OnPurchasePickerClose();
    const std::string state = CurrentStateName();
    if ((state == Name() || state == "SoloLandingState") && !IsExiting)
        return true;
    Log::Info(Format("MainMenu.{0}() currentState:{1}, IsExiting:{2}, not re-showing {3} picker UI", handler, state,
                     IsExiting, picker));
    return false;
}

void MainMenu::ContinueCampaign(int32_t campaignId, int32_t actId) {
    Ptr<Campaign> campaign = FindById(Campaigns(), campaignId);
    if (!campaign)
        return Log::Error(Format("HandleOnQuickplay() failed to find campaign content with id:{0}", campaignId));
    // The selection is stored before the change of state. The act is stored for puzzles only; for
    // a story actId is ignored.
    StoryState::SetSelectedCampaignId(campaignId);
    if (campaign->IsPuzzle)
        StoryState::SetSelectedActId(actId);
    ChangeState("StoryState");
}

// --- Stories ---

void MainMenu::HandleOnStoryPickedInternal(int32_t storyCampaignId, bool fromPromoPanel) {
    if (RefusesInDemo())
        return;
    HidePlayFlowWin();
    if (!IsProgressKnown())
        return FallBackToModeSelect(
            "MainMenu.HandleOnStoryPicked() campaign service is not ready yet, can't go into the story.");
    // User data for the campaign counts as owning it. The selected campaign isn't set here;
    // HandleOnQuellinStoryPicked does that before it calls.
    if (CampaignService::GetUserCampaignData(storyCampaignId))
        return ChangeState("StoryState");
    SetOwnSubState("PurchasePickerWin");
    // From a promo panel there was no story list to return to, so closing just ends the picker;
    // otherwise the list is shown again.
    OpenPurchasePicker(StoreOpenRequest::GetStoryRequest(storyCampaignId),
                       fromPromoPanel ? &MainMenu::OnPurchasePickerClose : &MainMenu::OnStoryPurchasePickerClose);
}

void MainMenu::HandleOnQuellinStoryPicked() {
    // Compares the raw localisation key and not the translated name, so the search works in every
    // language.
    auto campaign = std::ranges::find(Campaigns(), "story.ostrevane.name",
                                      [](const Ptr<Campaign>& each) { return each->DisplayNameKey.RawKey; });
    if (campaign == Campaigns().end())
        return Log::Error("Could not find story.ostrevane.name in campaigns.");
    StoryState::SetSelectedCampaignId((*campaign)->ResourceId.Id);
    HandleOnStoryPickedInternal((*campaign)->ResourceId.Id, true);
}

void MainMenu::OnStoryPurchasePickerClose() {
    if (MayShowPickerAgain("OnStoryPurchasePickerClose", "story"))
        ShowPlayFlowWin(&PlayFlowWin::ShowStorySelect, false);
}

// --- Puzzles ---

void MainMenu::HandleOnPuzzlePicked(int32_t campaignId, int32_t actId) {
    if (RefusesInDemo())
        return;
    HidePlayFlowWin();
    if (!IsProgressKnown())
        return FallBackToModeSelect(
            "MainMenu.HandleOnPuzzlePicked() campaign service is not ready yet, can't go into puzzle map.");
    const Puzzles::Verdict verdict = Puzzles::Judge(campaignId, actId);
    // A fault is checked before ownership: its text goes to the log and the player back to the
    // mode selection.
    if (!verdict.Fault.empty())
        return FallBackToModeSelect("MainMenu." + verdict.Fault);
    if (verdict.IsOwned)
        return ChangeState("StoryState");
    SetOwnSubState("PurchasePickerWin");
    OpenPurchasePicker(StoreOpenRequest::GetStoryRequest(campaignId), &MainMenu::OnPuzzlePurchasePickerClose);
}

void MainMenu::OnPuzzlePurchasePickerClose() {
    // MayShowPickerAgain has to stand first, since its cleanup must run even while progress is
    // unknown.
    if (!MayShowPickerAgain("OnPuzzlePurchasePickerClose", "puzzle") || !IsProgressKnown())
        return;
    auto giveUp = [](const std::string& reason) {
        Log::Warning("MainMeun.OnPuzzlePurchasePickerClose() " + reason);
        HidePlayFlowWin();
    };
    // An id of 0 stands for no puzzle campaign.
    const int32_t id = Puzzles::FindCampaignId();
    if (id == 0)
        return giveUp("failed to find any campaign content IsPuzzle");
    Ptr<IUserCampaignData> owned = CampaignService::GetUserCampaignData(id);
    if (!owned)
        return giveUp(Format("CampaignService refresh callback failed to find any puzzle UserCampaignData id:{0}", id));
    // The lambda keeps its own pointer to the data and so doesn't depend on this method's locals.
    ShowPlayFlowWin([owned](PlayFlowWin& window) { window.ShowPuzzleSelect(owned); }, false);
}
