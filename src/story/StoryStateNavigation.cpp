/*
 * Leads the player between a chapter's map, the episode window and the store.
 * HandleEpisodeSelected() opens a map and makes its chapter the current one, which the other steps
 * read to find the campaign and the mode. The episode window is loaded on first need and then
 * kept, so its handlers are added once. Choosing an episode and returning from the store start
 * routines, which wait for a window to hide or for new data before they go on.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "menu/StateLoading.h"
#include "menu/StateMachine.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/CampaignService.h"
#include "store/shop/PurchaseController.h"
#include "story/StoryState.h"
#include "story/episodes/EpisodeSelectPanel.h"
#include "story/episodes/EpisodeSelectWin.h"
#include "story/map/StoryMap3dUI.h"
#include "story/map/StoryMapWin.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/windows/WinManager.h"

// The ways between the episodes, their maps and the store.

static void FadeBehindStore(EpisodeSelectWin& window, float alpha) {
    // Alpha has to be 0 or 1, since the fade starts at its opposite: 0 fades from 1 to 0, and 1
    // from 0 to 1. Whether the pointer is blocked changes at once, not when the fade ends.
    CanvasGroup& group = *window.GetComponent<CanvasGroup>();
    group.SetBlocksPointer(alpha > 0);
    Tween::Alpha(group, alpha, {.From = 1 - alpha, .Seconds = 0.3f});
}

// --- To a map ---

void StoryState::HandleEpisodeSelected(StoryPlace chapter) {
    // Set before the map is filled, because the steps that follow on the map refer to this
    // chapter.
    _currentChapterInfo = chapter;
    _storyMap3dUI->SetEventCoinsVisibility(false);
    _storyMap3dUI->SetData(chapter);
    // The loading screen goes when the chapter's film starts, or when the map comes because there is no film.
    _storyMapWin->Show(chapter);
}

// The place is taken by value, because the routine goes on after the panel's event is over.
Routine StoryState::OpenChosenEpisode(StoryPlace chapter) {
    co_await _episodeSelectWin->Hide();
    HandleEpisodeSelected(chapter);
}

bool StoryState::TryGoToPuzzleMap() {
    // Only the act matters for this lookup, so the chapter is left at 0. The map then opens at the
    // act's first chapter.
    Ptr<Act> act = _currentChapterInfo.At(*_selectedActId, 0).FindAct();
    if (!act || act->Chapters.empty()) {
        Log::Warning(
            Format("StoryState.TryGoToPuzzleMap() can't find valid puzzle act data. campaignId:{0}, actId:{1}, is act "
                   "null:{2}, act chapter count:{3}",
                   _currentChapterInfo.CampaignId, *_selectedActId, !act, 0));
        return false;
    }
    HandleEpisodeSelected(_currentChapterInfo.At(*_selectedActId, act->Chapters.front()->ResourceId.Id));
    return true;
}

bool StoryState::SelectHighestUnlockedEpisode() {
    // False leaves the next screen to the caller: for puzzles, when the player is already at the
    // highest chapter, or when its content is not found.
    const StoryPlace highest = _currentChapterInfo.HighestUnlocked();
    if (_currentChapterInfo.FindCampaign()->IsPuzzle || highest == _currentChapterInfo || !highest.FindChapter())
        return false;
    HandleEpisodeSelected(highest);
    return true;
}

// --- To the episodes ---

Routine StoryState::GoBackToEpisodes() {
    if (IsMapActive())
        co_await FadeOutMap();
    co_await ShowEpisodeSelectWindow(true);
}

Routine StoryState::ShowEpisodeSelectWindow(bool showFromStoryMap) {
    Ptr<Campaign> campaign = _currentChapterInfo.FindCampaign();
    if (!_episodeSelectWin || _episodeSelectWin->NeedsToLoadCampaignSkin(*campaign))
        ShowLoadingScreen({.IsImmediate = !showFromStoryMap, .EndsImmediately = !showFromStoryMap});
    if (!_episodeSelectWin)
        co_await LoadEpisodeSelectWindow();
    // Noted before the skin is loaded, because the blackout below also depends on it.
    const bool needsSkin = _episodeSelectWin && _episodeSelectWin->NeedsToLoadCampaignSkin(*campaign);
    if (needsSkin)
        co_await _episodeSelectWin->LoadCustomSkin(campaign);
    _loadingScreen.reset();
    // Still unset if the preloading failed; the player then goes to the main menu.
    if (!_episodeSelectWin) {
        HandleOnBack();
        co_return;
    }
    if (showFromStoryMap && !needsSkin) {
        Answer<> black;
        LoadingScreenManager::Blackout(black);
        co_await black;
    }
    _episodeSelectWin->Show(_currentChapterInfo.CampaignId, _currentChapterInfo.IsMastery);
}

Routine StoryState::LoadEpisodeSelectWindow() {
    auto window = WinManager::Instance()->PreloadWin(EpisodeSelectWin::WindowName);
    co_await window;
    if (!window.Value())
        co_return;
    _episodeSelectWin = window.Value()->GetComponent<EpisodeSelectWin>();
    EpisodeSelectPanel& panel = _episodeSelectWin->Panel();
    panel.OnStorePressed.Add(this, &StoryState::HandleEpisodeMapPurchasePressed);
    // A second press is ignored while a transition runs or the state is being left, so two maps
    // can't be opened at once.
    panel.OnMapEpisodeSelected.Add(this, [this](const StoryPlace& chapter) {
        if (!_transition.IsRunning() && !IsExiting)
            _transition = StartRoutine(OpenChosenEpisode(chapter));
    });
}

// --- To the store and back ---

void StoryState::HandleEpisodeMapPurchasePressed() {
    PurchaseController& store = *PurchaseController::Instance();
    FadeBehindStore(*_episodeSelectWin, 0);
    // Removed before it is added, so that repeated visits to the store leave one handler, not
    // several.
    store.OnPurchaseCancel.RemoveAll(this);
    store.OnPurchaseCancel.Add(this, &StoryState::HandleOnEpisodeMapPurchasePickerClose);
    store.OpenPurchasePicker(StoreOpenRequest::GetStoryRequest(_currentChapterInfo.CampaignId));
}

// A story has no bars that would show what the player owns.
void StoryState::HideForPurchasePicker() {
    PurchaseController::Instance()->SetCurrencyWidgetVisibility(true);
}

// Also runs after a purchase, because the picker closes then, too.
void StoryState::HandleOnEpisodeMapPurchasePickerClose() {
    PurchaseController::Instance()->OnPurchaseCancel.RemoveAll(this);
    FadeBehindStore(*_episodeSelectWin, 1);
    // If the story has been left meanwhile, nothing is refreshed and the log only notes where the
    // player is.
    if (!IsActiveAndEnabled() || IsExiting) {
        Ref<SceneObject> current = StateMachine()->CurrentState();
        Log::Info(
            Format("StoryState.HandleOnEpisodeMapPurchasePickerClose() currentState:{0}, IsExiting:{1}, not re-showing "
                   "episodeSelectWin",
                   current ? current->Name() : "", IsExiting));
    } else if (!ServicesManager::Instance()->Campaign->IsReady()) {
        Log::Error("StoryState.HandleOnEpisodeMapPurchasePickerClose() CampaignService is not ready, can't refresh.");
    } else {
        StartRoutine(RefreshEpisodes());
    }
}

Routine StoryState::RefreshEpisodes() {
    // Lives as long as the routine, so it covers both the wait and the update of the panel.
    StateLoading loadingScreen(*this);
    // What was bought shows only in a new list.
    Answer<> refreshed;
    ServicesManager::Instance()->Campaign->Refresh(refreshed);
    co_await refreshed;
    if (_currentChapterInfo.UserCampaign())
        _episodeSelectWin->UpdateEpisodePanelUi(_currentChapterInfo.CampaignId, _currentChapterInfo.IsMastery);
    else
        Log::Error(
            Format("StoryState.HandleOnEpisodeMapPurchasePickerClose() campaign refresh callback, failed to find "
                   "UserCampaignData for campaignId:{0}",
                   _currentChapterInfo.CampaignId));
}
