/*
 * Keeps one loading window for many requesters and darkens the screen while menus change. Wishes
 * are stored by requester, and the window fades in with the first and out with the last.
 * _isAnimatingOut marks a window that is still visible but already leaving, so that a new wish can
 * call it back. Other code reaches the manager through the hooks in LaterFloors, which are filled
 * in here.
 */
#include "app/LoadingScreenManager.h"

#include <algorithm>
#include <span>
#include <utility>

#include "app/LoadingWin.h"
#include "ui/LaterFloors.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(LoadingScreenManager) {
    FIELD(_loadingWin);
    FIELD(_blackout);
}

namespace {

// Compared letter by letter with the names of the states, so a renamed state has to be renamed
// here too, or its changes lose their blackout.
constexpr std::string_view statesIn3d[] = {"PackOpenState", "RewardsState", "IntroOnboardingState", "SoloArena",
                                           "VersusArena",   "StoryState",   "SeasonRolloverState",  "StoreState"};
constexpr std::string_view alwaysBlackout[] = {"DeckEditorState", "EndGameState", "ExitState"};

bool Contains(std::span<const std::string_view> names, std::string_view name) {
    return std::ranges::find(names, name) != names.end();
}

// The value is of no interest: its initialiser exists to set the hooks during static
// initialisation. No manager needs to exist by then, because each hook looks for it when called.
const bool answersWindows = [] {
    // Scenes that have no loading screen do without.
    LaterFloors::IsLoadingScreenThere = [] {
        return !LoadingScreenManager::Instance() || LoadingScreenManager::IsLoadingWinAvailable();
    };
    LaterFloors::SetLoadingWinActive = [](bool isActive, const std::string& requesterId, bool isImmediate,
                                          bool hasClearBg, bool hasClearFg, float fgDelay) {
        if (auto manager = LoadingScreenManager::Instance())
            manager->SetLoadingWinActive(isActive, requesterId, isImmediate, hasClearBg, hasClearFg, fgDelay);
    };
    // Without a manager the callback runs at once, so the change of menu still happens, just
    // without the dark.
    LaterFloors::Blackout = [](std::function<void()> callback) {
        if (auto manager = LoadingScreenManager::Instance())
            manager->Blackout(std::move(callback));
        else
            callback();
    };
    LaterFloors::ShowLoadingProgress = [](int current, int maximum) {
        if (LoadingScreenManager::IsLoadingWinAvailable())
            LoadingScreenManager::Instance()->LoadingWin()->SetProgressBar(0, static_cast<float>(maximum),
                                                                           static_cast<float>(current));
    };
    return true;
}();

}  // namespace

bool LoadingScreenManager::IsLoadingWinAvailable() {
    return Instance() && Instance()->_loadingWin;
}

// --- The loading window ---

void LoadingScreenManager::SetLoadingWinActive(bool isActive, uint64_t id, bool isImmediate, bool hasClearBg,
                                               bool hasClearFg, float fgDelay) {
    // Numbers and names share one map, so a name made of the same digits as an id would count as
    // the same requester.
    SetLoadingWinActive(isActive, std::to_string(id), isImmediate, hasClearBg, hasClearFg, fgDelay);
}

void LoadingScreenManager::SetLoadingWinActive(bool isActive, const std::string& idStr, bool isImmediate,
                                               bool hasClearBg, bool hasClearFg, float fgDelay) {
    // Wishes are not counted: asking twice replaces the first wish, and one withdrawal ends it.
    // Withdrawing what was never asked for changes nothing.
    if (isActive)
        _loadRequests[idStr] = {hasClearBg, hasClearFg};
    else
        _loadRequests.erase(idStr);
    bool isWanted = !_loadRequests.empty();
    // Skipped when nobody is left, because all_of is true for an empty map and would turn the
    // window clear while it fades out. If one requester wants a clear background and another does
    // not, it stays filled until the second withdraws.
    if (isWanted) {
        auto all = [this](bool Request::* isClear) {
            return std::ranges::all_of(_loadRequests, [=](const auto& entry) { return entry.second.*isClear; });
        };
        _loadingWin->SetClearBg(all(&Request::HasClearBg));
        _loadingWin->SetClearFg(all(&Request::HasClearFg));
    }
    // One that is on its way out comes back for whoever asks now.
    bool isShown = _loadingWin->Object().IsActiveSelf() && !_isAnimatingOut;
    // A further wish while the window is shown starts no new fade, nor does a second withdrawal
    // while it is leaving.
    if (isWanted && !isShown)
        FadeIn(isImmediate, fgDelay);
    else if (!isWanted && isShown)
        FadeOut(isImmediate);
}

void LoadingScreenManager::FadeIn(bool isImmediate, float fgDelay) {
    // Only a way out that is cut short has to give the pointer back.
    AnimationUtils::PlayFadeInAnimation(
        _loadingWin->Object(), {.Immediate = isImmediate, .DisableInteract = std::exchange(_isAnimatingOut, false)});
    _loadingWin->PlayGlyphInAnimation(fgDelay);
}

void LoadingScreenManager::FadeOut(bool isImmediate) {
    // Set before the fade starts, because one that completes at once would otherwise clear the
    // flag too early and leave it set.
    _isAnimatingOut = true;
    AnimationUtils::PlayFadeOutAnimation(
        _loadingWin->Object(), {.Immediate = isImmediate, .CompleteCallback = [this] { _isAnimatingOut = false; }});
    _loadingWin->PlayGlyphOutAnimation();
    _loadingWin->SetLabelText("");
}

// --- The dark between two menus ---

bool LoadingScreenManager::ShouldBlackout(std::string_view fromStateName, std::string_view toStateName) {
    // From "StoryState" to "StoreState" both are in the world, so there is no blackout. From
    // "StoreState" to "MainMenu" just one is, so there is. "ExitState" on either side is enough by
    // itself.
    return Contains(alwaysBlackout, fromStateName) || Contains(alwaysBlackout, toStateName) ||
           Contains(statesIn3d, fromStateName) != Contains(statesIn3d, toStateName);
}

void LoadingScreenManager::Blackout(std::function<void()> callback) {
    StartRoutine(FadeThroughBlack(std::move(callback)));
}

Routine LoadingScreenManager::FadeThroughBlack(std::function<void()> callback) {
    AnimationUtils::PlayFadeInAnimation(*_blackout);
    // Waits out the fade, so that the callback's changes are not seen. The callback is the
    // routine's own copy and outlives the wait.
    co_await WaitSeconds(AnimationUtils::defaultDuration);
    if (callback)
        callback();
    AnimationUtils::PlayFadeOutAnimation(*_blackout);
}
