/*
 * Keeps one loading window up while the map of requests has an entry, and darkens the picture
 * between two menus. A change of requests goes through FollowRequests, which sets what the window
 * leaves clear and starts a fade if what is wanted differs from what is shown. EachFrame measures
 * how long requests have waited and opens a dialog for one that takes too long. _isAnimatingOut
 * links the two fades: with it, a window that is still active already counts as gone.
 */
#include "ui/loading/LoadingScreenManager.h"

#include <algorithm>
#include <utility>

#include "base/Stopwatch.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/net/HttpTransport.h"
#include "engine/ui/CanvasGroup.h"
#include "services/core/ServicesManager.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(LoadingScreenManager, _loadingWin, _blackout);

// --- The loading window ---

std::vector<std::string> LoadingScreenManager::Requesters() const {
    std::vector<std::string> names;
    for (const auto& [name, request] : _loadRequests)
        names.push_back(name);
    return names;
}

void LoadingScreenManager::UncoverScene() {
    if (!IsLoadingWinAvailable())
        return;
    LoadingScreenManager& screen = *Instance();
    // Has to be asked before FollowRequests, which starts the fade and so makes IsShown false.
    // With a request left the screen stays, and the view is not led in.
    if (screen._loadRequests.empty() && screen.IsShown())
        screen._loadingWin->LeadIn();
    screen.FollowRequests(false, 0);
}

void LoadingScreenManager::SetLoadingWinActive(bool isActive, const std::string& requester,
                                               const LoadingScreenOptions& options) {
    if (isActive) {
        // A second call under the same name replaces the entry: the wait begins again and a GoBack
        // set before is lost.
        _loadRequests[requester] = {options, MonotonicClock::Now()};
    } else {
        _loadRequests.erase(requester);
        // The dialog is about one request, so it stays when another one ends. _wayOut is emptied
        // before Hide runs, so that nothing called from there finds the old dialog.
        if (_wayOut && requester == _stuckRequester)
            std::exchange(_wayOut, nullptr)->Hide();
    }
    FollowRequests(options.IsImmediate, options.FgDelay);
}

void LoadingScreenManager::FollowRequests(bool isImmediate, float fgDelay) {
    bool isWanted = !_loadRequests.empty();
    if (isWanted) {
        // One request that wants the background is enough to bring it: true for one and false for
        // another gives false. For an empty map the answer would be true, so the look is left
        // alone while the screen goes.
        auto all = [this](bool LoadingScreenOptions::* isClear) {
            return std::ranges::all_of(_loadRequests, [=](const auto& entry) { return entry.second.Options.*isClear; });
        };
        _loadingWin->SetClearBg(all(&LoadingScreenOptions::HasClearBg));
        _loadingWin->SetClearFg(all(&LoadingScreenOptions::HasClearFg));
    }
    // A screen that is fading out comes back when somebody wants it again.
    if (isWanted && !IsShown())
        FadeIn(isImmediate, fgDelay);
    else if (!isWanted && IsShown())
        FadeOut(isImmediate);
}

bool LoadingScreenManager::IsShown() const {
    return _loadingWin->Object().IsActiveSelf() && !_isAnimatingOut;
}

// Covers all that is open, but for questions that the player cannot leave unanswered.
void LoadingScreenManager::ComeToFront() {
    if (!UiInputController::IsCovered(Object()))
        return;
    WinManager& windows = *WinManager::Instance();
    windows.SetWindowAsLastSibling(Object());
    // The screen now lies over these dialogs too, so they are moved to the end after it.
    for (const Ref<UIPopupWindow>& dialog : windows.OpenPopups()) {
        if (!dialog->CanBeLeft())
            windows.SetWindowAsLastSibling(dialog->Object());
    }
}

void LoadingScreenManager::FadeIn(bool isImmediate, float fgDelay) {
    ComeToFront();
    const bool comesBack = std::exchange(_isAnimatingOut, false);
    // A screen that comes back while it fades out would begin anew from nothing, and has to take the pointer again.
    AnimationUtils::PlayFadeInAnimation(_loadingWin->Object(),
                                        {.Immediate = isImmediate || comesBack, .DisableInteract = comesBack});
    _loadingWin->CloseAfterglow();
    if (comesBack)
        _loadingWin->RelightLamp(fgDelay);
    else
        _loadingWin->PlayGlyphInAnimation(fgDelay);
}

void LoadingScreenManager::FadeOut(bool isImmediate) {
    // Set before the animation starts, because its callback resets the flag; a callback that ran
    // at once would otherwise leave it on.
    _isAnimatingOut = true;
    _loadingWin->OpenAfterglow();
    AnimationUtils::PlayFadeOutAnimation(_loadingWin->Object(), {.Immediate = isImmediate, .CompleteCallback = [this] {
                                                                     _isAnimatingOut = false;
                                                                     _loadingWin->ForgetAfterglow();
                                                                 }});
    _loadingWin->PlayGlyphOutAnimation();
    _loadingWin->SetLabelText("");
    KeepPointerWhileSeen();
}

// Whoever presses the picture that is still there doesn't mean what comes behind it.
void LoadingScreenManager::KeepPointerWhileSeen() {
    constexpr float StillSeen = 0.5f;
    if (_isAnimatingOut)
        _loadingWin->GetComponent<CanvasGroup>()->SetBlocksPointer(_loadingWin->Opacity() > StillSeen);
}

// --- When it stays too long ---

void LoadingScreenManager::EachFrame() {
    KeepPointerWhileSeen();
    constexpr std::chrono::seconds LongestWait{20};
    if (_loadRequests.empty() || _wayOut || !WinManager::IsPopupWinAvailable())
        return;
    const bool isPlayerBusy = IsPlayerBusy();
    for (auto& [requester, request] : _loadRequests) {
        // The wait counts from the start of the request, the last download or the last frame with
        // a busy player, whichever is latest. A request from second 100 with a download at 115
        // brings the dialog just after 135.
        request.WaitsSince =
            isPlayerBusy ? MonotonicClock::Now() : std::max(request.WaitsSince, HttpTransport::LastDownload());
        if (!request.Options.IsBackdrop && MonotonicClock::Now() - request.WaitsSince > LongestWait)
            return OfferWayOut(requester);
    }
}

// With something that lies in front of the screen, such as the form for the password.
bool LoadingScreenManager::IsPlayerBusy() const {
    // Sibling indices can be compared only under one parent, so the climb goes on until the
    // window's ancestor lies beside this object. A window from another branch ends at null and
    // doesn't count.
    Ref<QuorrinWindow> window = WinManager::Instance()->GetForegroundWindow();
    Ref<SceneObject> object = window ? &window->Object() : nullptr;
    while (object && object->Parent() != Object().Parent())
        object = object->Parent();
    return object && object->SiblingIndex() > Object().SiblingIndex();
}

void LoadingScreenManager::OfferWayOut(const std::string& requester) {
    Log::Warning("The loading screen of " + requester + " has been up for too long. The player may leave it.");
    // The name must be one from the map, as in EachFrame, since operator[] would add a request for
    // an unknown one.
    const std::function<void()> goBack = _loadRequests[requester].GoBack;
    _stuckRequester = requester;
    _wayOut = WinManager::Instance()->Popup();
    _wayOut->Show({.TopBodyText = Localized("error.generic.checkServerStatus"),
                   .ImageType = UIPopupWindow::GenericImageType::SomethingWentWrong,
                   .CancelBtnText = Localized(goBack ? "common.dialog.back" : "common.dialog.reboot"),
                   .CancelOnlyCloses = true,
                   .ShowCloseBtn = true,
                   .ClickingBackgroundTriggersHide = true,
                   .CancelCallback = goBack ? goBack : &ServicesManager::RebootApplication,
                   .HideCallback = Bound(this, &LoadingScreenManager::KeepWaiting)});
}

void LoadingScreenManager::KeepWaiting() {
    _wayOut = nullptr;
    // Each request gets the full time again, not only the stuck one; otherwise another that is
    // overdue could bring the dialog back in the next frame.
    for (auto& [requester, request] : _loadRequests)
        request.WaitsSince = MonotonicClock::Now();
}

// --- The dark between two menus ---

void LoadingScreenManager::Blackout(std::function<void()> callback) {
    if (auto screen = Instance())
        screen->StartRoutine(screen->FadeThroughBlack(std::move(callback)));
    else if (callback)
        callback();
}

float LoadingScreenManager::Opacity() {
    auto screen = Instance();
    if (!screen)
        return 0;
    // The stronger of the two layers counts: 0.3 for the black and 0.8 for the window give 0.8.
    const float dark = screen->_blackout->IsActive() ? screen->_blackout->GetComponent<CanvasGroup>()->Alpha() : 0;
    return std::max(dark, screen->_loadingWin ? screen->_loadingWin->Opacity() : 0);
}

Routine LoadingScreenManager::FadeThroughBlack(std::function<void()> callback) {
    AnimationUtils::PlayFadeInAnimation(*_blackout);
    co_await WaitSeconds(AnimationUtils::defaultDuration);
    // The fade would take its last step only later in this frame, and that step is large when frames are slow.
    _blackout->GetComponent<CanvasGroup>()->SetAlpha(1);
    // Runs under full black. The fade back starts as soon as it returns, so work that it merely
    // sets going is not awaited.
    if (callback)
        callback();
    AnimationUtils::PlayFadeOutAnimation(*_blackout);
}
