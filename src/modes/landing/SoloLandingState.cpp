/*
 * Turns what the solo landing window raises into tabs, play window calls, store offers and arena
 * purchases. A press on a tile mostly just asks the navigation for a tab; the navigation's minor
 * events then come back here to slide the tiles out and to fill the arena or puzzle panel. The
 * handlers share `_landingWin`, which is set once the window has loaded and emptied as soon as the
 * state starts to exit. Code that can run outside that span, above all after a `co_await`, has to
 * test it before use.
 */
#include "modes/landing/SoloLandingState.h"

#include "audio/ArenaVOManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "menu/DemoMode.h"
#include "menu/StateLoading.h"
#include "menu/StateMachine.h"
#include "menu/hints/MenuHints.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/arena/SoloArena.h"
#include "modes/landing/Puzzles.h"
#include "modes/landing/SoloLandingWin.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"
#include "modes/play/StoryRoutes.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/CampaignService.h"
#include "store/shop/PurchaseController.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"

static void ShowTab(MainMenuNavData::Id tab) {
    MainMenuNavManager::Instance()->ShowInactiveTabs(tab);
}

// `Invalid` stands for no tab, which is when the tiles are on show.
static void HideTabs() {
    MainMenuNavManager::Instance()->RefreshCurrentMajorSubNavList(MainMenuNavData::Id::Invalid);
}

DESCRIBE(SoloLandingState) {}

// The navigation is listened to from creation on, whether or not the window has loaded, so both
// handlers have to cope with an empty `_landingWin`.
void SoloLandingState::Created() {
    LandingState::Created();
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    navigation.OnNavExitMinor.Add(this, [this](NavId id, SlideDirection) { HandleOnNavExitMinor(id); });
    navigation.OnNavEnterMinor.Add(this, [this](NavId id, SlideDirection) { HandleOnNavEnterMinor(id); });
}

void SoloLandingState::HandleOnWindowLoaded(SceneObject& window) {
    LandingState::HandleOnWindowLoaded(window);
    _landingWin = window.GetComponent<SoloLandingWin>();
    // Without the component nothing below is wired, and `_landingWin` stays empty for the handlers
    // that test it.
    if (!_landingWin)
        return Log::Info(
            Format("SoloLandingState.OnEnable() loaded window:{0}, has no SoloLandingWin component.", window.Name()));
    _landingWin->OnStories.Add([] {
        if (!RefusesInDemo())
            ShowTab(NavId::Solo_Story);
    });
    _landingWin->OnPractice.Add([] { ShowTab(NavId::Solo_Practice); });
    _landingWin->OnSoloArena.Add([] { ShowTab(NavId::Solo_Arena); });
    _landingWin->OnPuzzles.Add(this, &SoloLandingState::HandleOnLandingWinPuzzles);
    // Only a difficulty picked by the player sets the flag; the reopening at the end of this
    // method shows the same window without it.
    _landingWin->OnPracticeDifficultySelected.Add(this, [this](SettingsData::PracticeMode difficulty) {
        _isPlayWinShownFromState = true;
        ShowPlayWinDifficultySelect(difficulty);
    });
    _landingWin->OnStoryPicked.Add(this, &SoloLandingState::HandleOnStoryPicked);
    _landingWin->OnPuzzlePicked.Add(this, &SoloLandingState::HandleOnPuzzlePicked);
    // A press while a purchase is still running is dropped, so two purchases cannot overlap.
    _landingWin->OnArenaPurchase.Add(this, [this](Arena::ArenaPurchaseCurrencyType currency) {
        if (!_purchase.IsRunning() && !PlayRoutes::RefusesSoloArena())
            _purchase = StartRoutine(PurchaseArena(currency));
    });
    _landingWin->OnEnterArena.Add(&PlayRoutes::HandleOnSoloArena);
    _landingWin->OnAnyPickerWinHidden.Add(this, &SoloLandingState::ShowTiles);
    _landingWin->SetModeSelectActive(true, false);

    // A practice window that was left open comes back with the difficulty kept in the settings,
    // since no tile was pressed to give one.
    if (PlayWindows::TakeLeftOpen(PlayModeType::Practice))
        ShowPlayWinDifficultySelect(SettingsManager::Instance()->GetSettings()._practiceMode);
}

Routine SoloLandingState::StartExiting(std::string newState) {
    // Emptied before the base class begins to leave, so that navigation events and routines that
    // resume during the exit find no window to work on.
    _landingWin = nullptr;
    // The tabs go only on the way to a state that is not a root, and only while Solo is still the
    // major tab. Otherwise the list is left to whoever has changed it.
    if (!StateMachine()->LookOf(newState).IsRoot && MainMenuNavManager::Instance()->MajorNavId() == NavId::Solo)
        HideTabs();
    co_await LandingState::StartExiting(newState);
}

// --- Tabs ---

void SoloLandingState::HandleOnNavExitMinor(NavId navId) {
    // The tiles make room for a tab.
    if (_landingWin && navId == NavId::Invalid)
        _landingWin->SetModeSelectActive(false);
    // Leaving the arena tab resets the hints of the same event that entering it may have raised.
    if (auto hints = MenuHints::Instance(); hints && navId == NavId::Solo_Arena)
        hints->ResetDoinkersByClientEventType(MenuHints::HintEvent(MenuHints::OnEnterSoloArenaState));
}

// Fills the panel of the tab being entered. Only the arena and the puzzles need data for that;
// other tabs pass through without effect.
void SoloLandingState::HandleOnNavEnterMinor(NavId navId) {
    if (!_landingWin)
        return;
    if (navId == NavId::Solo_Arena) {
        _landingWin->UpdateArenaWin();
        // The hint is for players who have no arena under way yet.
        if (!SoloArena::GetSoloArenaInstanceData())
            MenuHints::Tell(MenuHints::OnEnterSoloArenaState);
    }
    if (navId != NavId::Solo_Puzzle)
        return;
    // Looked up afresh, because the tab can be entered without a press on the puzzle tile and its
    // checks. An id of 0 means there is nothing to sell either, so no store is offered for it.
    const int32_t id = Puzzles::FindCampaignId();
    if (Ptr<IUserCampaignData> puzzles = CampaignService::GetUserCampaignData(id))
        _landingWin->UpdatePuzzlePicker(puzzles);
    else if (id != 0 && !RefusesInDemo())
        PurchaseController::Instance()->OpenPurchasePicker(StoreOpenRequest::GetStoryRequest(id));
}

void SoloLandingState::ShowTiles() {
    // A picker may give up while the page already goes.
    if (!_landingWin)
        return;
    HideTabs();
    _landingWin->SetModeSelectActive(true);
}

// --- The purchase picker ---

void SoloLandingState::HideForPurchasePicker() {
    if (_landingWin)
        _landingWin->Hide();
}

// Brings back the panel of whatever tab is current, since the whole window was hidden for the
// store.
void SoloLandingState::ShowAfterPurchasePicker() {
    const NavId tab = MainMenuNavManager::Instance()->MinorNavId();
    // The sub state is reported even when the window is gone. The puzzle tab reports an empty one
    // here, and its real name follows in `ShowPuzzlesAnew` once the picker can be shown.
    OnSubStateChanged(tab == NavId::Solo_Story      ? "StoryPickerWin"
                      : tab == NavId::Solo_Practice ? "SoloLandingState_DifficultySelect"
                                                    : "");
    if (!_landingWin)
        return;
    switch (tab) {
        case NavId::Solo_Story:
            return _landingWin->SetStoryPickerActive();
        case NavId::Solo_Arena:
            _landingWin->SetArenaActive();
            return _landingWin->UpdateArenaWin();
        case NavId::Solo_Practice:
            return _landingWin->SetDifficultySelectActive();
        case NavId::Solo_Puzzle:
            StartRoutine(ShowPuzzlesAnew());
            return;
        default:
            // No tab at all is a normal case and leads quietly to the tiles; only an unexpected
            // tab is logged before it ends there too.
            if (tab != NavId::Invalid)
                Log::Warning(Format("SoloLandingState.HandleOnPurchasePickerClose() unsuported minor nav id:{0}", tab));
            return _landingWin->SetModeSelectActive(true);
    }
}

// Reloads the campaigns before the picker returns. With no puzzle campaign, or a service that is
// not ready, the refresh is skipped and the lookup below decides between picker and tiles.
Routine SoloLandingState::ShowPuzzlesAnew() {
    const int32_t id = Puzzles::FindCampaignId();
    if (Services().Campaign->IsReady() && id == 0) {
        Log::Warning("SoloLandingState.HandleOnPurchasePickerClose() failed to find any campaign content IsPuzzle");
    } else if (Services().Campaign->IsReady()) {
        // Lives only in this branch, so it is gone before the picker or the tiles appear.
        StateLoading loadingScreen(*this);
        // What was bought shows only in a new list.
        Answer<> refreshed;
        Services().Campaign->Refresh(refreshed);
        co_await refreshed;
    }
    // The player may have left during the refresh.
    if (!_landingWin)
        co_return;
    // Has to be read after the refresh, or a campaign just bought would still be missing.
    Ptr<IUserCampaignData> puzzles = CampaignService::GetUserCampaignData(id);
    if (!puzzles)
        co_return ShowTiles();
    OnSubStateChanged("PuzzlePickerWin");
    _landingWin->SetPuzzlePickerActive(puzzles);
}

// --- Practice ---

void SoloLandingState::ShowPlayWinDifficultySelect(SettingsData::PracticeMode difficulty) {
    _playWin->ShowForPracticeMode(difficulty);
}

void SoloLandingState::HandleOnPlayWinClosed() {
    ShowTab(NavId::Solo_Practice);
}

// --- Stories and puzzles ---

void SoloLandingState::HandleOnLandingWinPuzzles() {
    // On 0 the player or the log has already been told, so there is nothing to add here.
    const int32_t id = Puzzles::FindCampaignToOpen(Name());
    if (id == 0)
        return;
    // With the campaign owned, the tab's enter event fills the picker; without it, the store opens
    // and the tiles stay.
    if (CampaignService::GetUserCampaignData(id))
        ShowTab(NavId::Solo_Puzzle);
    else
        PurchaseController::Instance()->OpenPurchasePicker(StoreOpenRequest::GetStoryRequest(id));
}

// Two things stop a pick: the demo, or a campaign service that is not ready. Only the second is
// logged here, under the name in `handler`.
bool SoloLandingState::ReturnUnlessReady(const char* handler) {
    if (!RefusesInDemo()) {
        if (Services().Campaign->IsReady())
            return false;
        Log::Info(Format("SoloLandingState.{0}() campaign service not ready", handler));
    }
    ShowTiles();
    return true;
}

void SoloLandingState::HandleOnStoryPicked(int32_t campaignId) {
    // The window is tested first, because `ReturnUnlessReady` may log or refuse in a demo for a
    // pick that no longer matters.
    if (_landingWin && !ReturnUnlessReady("HandleOnStoryPicked"))
        StoryRoutes::EnterOrOffer(campaignId, bool(CampaignService::GetUserCampaignData(campaignId)));
}

void SoloLandingState::HandleOnPuzzlePicked(int32_t campaignId, int32_t actId) {
    if (!_landingWin || ReturnUnlessReady("HandleOnPuzzlePicked"))
        return;
    // Ownership is judged by act here, whereas a story is judged by its whole campaign.
    const Puzzles::Verdict verdict = Puzzles::Judge(Name(), campaignId, actId);
    if (!verdict.Fault.empty()) {
        Log::Warning(verdict.Fault);
        ShowTiles();
    } else {
        StoryRoutes::EnterOrOffer(campaignId, verdict.IsOwned);
    }
}

// --- The arena ---

Routine SoloLandingState::PurchaseArena(Arena::ArenaPurchaseCurrencyType currency) {
    if (SoloArena::GetSoloArenaInstanceData()) {
        Log::Error(
            "SoloLandingState.HandleOnArenaPurchasePressed() arena instance data already exists, purchase buttons "
            "should be disabled, enter arena button should be enabled");
        co_return _landingWin->UpdateArenaWin();
    }
    // Declared outside the block, because it is read after the loading screen has closed with it.
    Answer<bool> purchased;
    {
        StateLoading loadingScreen(*this);
        Services().Arena->Purchase("solo", currency, purchased);
        co_await purchased;
    }
    // A failure is told even if the player has left the page, so this comes before the test of the
    // window.
    if (!purchased.Value())
        co_return Notices::InsistOnFailure(
            {.TitleText = Localized("error.generic.title"), .TopBodyText = Localized("soloArena.error.purchaseFail")});
    if (!_landingWin)
        co_return;
    // The purchase may answer true and still leave no arena behind; then the player is offered
    // event tickets.
    if (!SoloArena::GetSoloArenaInstanceData())
        co_return PurchaseController::Instance()->OpenPurchasePicker(StoreOpenRequest::GetEventTicketsRequest());
    // The voice line keeps quiet while a hint is on screen.
    if (!MenuHints::HasAnyVisibleDoinkers())
        ArenaVOManager::OnEventTriggered(ArenaAudioTriggerType::PayEntryCost);
    _landingWin->UpdateArenaWin();
}
