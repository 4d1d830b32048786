#include "ui/loading/LoadingScreenManager.h"

#include <algorithm>
#include <utility>

#include "base/FreedMemory.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingWin.h"

DESCRIBE(LoadingScreenManager) {
    FIELD(_loadingWin);
    FIELD(_blackout);
}

bool LoadingScreenManager::IsLoadingWinAvailable() {
    return Instance() && Instance()->_loadingWin;
}

// --- The loading window ---

std::vector<std::string> LoadingScreenManager::Requesters() const {
    std::vector<std::string> names;
    for (const auto& [name, options] : _loadRequests)
        names.push_back(name);
    return names;
}

void LoadingScreenManager::UncoverScene() {
    if (IsLoadingWinAvailable())
        Instance()->FollowRequests(false, 0);
}

void LoadingScreenManager::Add(const std::string& requester, const LoadingScreenOptions& options) {
    _loadRequests[requester] = options;
    FollowRequests(options.IsImmediate, options.FgDelay);
}

void LoadingScreenManager::Withdraw(const std::string& requester, bool isImmediate) {
    _loadRequests.erase(requester);
    FollowRequests(isImmediate, 0);
}

void LoadingScreenManager::FollowRequests(bool isImmediate, float fgDelay) {
    bool isWanted = !_loadRequests.empty();
    if (isWanted) {
        auto all = [this](bool LoadingScreenOptions::* isClear) {
            return std::ranges::all_of(_loadRequests, [=](const auto& entry) { return entry.second.*isClear; });
        };
        _loadingWin->SetClearBg(all(&LoadingScreenOptions::HasClearBg));
        _loadingWin->SetClearFg(all(&LoadingScreenOptions::HasClearFg));
    }
    // One that is on its way out comes back for whoever asks now.
    bool isShown = _loadingWin->Object().IsActiveSelf() && !_isAnimatingOut;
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
    _isAnimatingOut = true;
    AnimationUtils::PlayFadeOutAnimation(
        _loadingWin->Object(), {.Immediate = isImmediate, .CompleteCallback = [this] { _isAnimatingOut = false; }});
    _loadingWin->PlayGlyphOutAnimation();
    _loadingWin->SetLabelText("");
}

// --- The dark between two menus ---

void LoadingScreenManager::Blackout(std::function<void()> callback) {
    if (auto screen = Instance())
        screen->StartRoutine(screen->FadeThroughBlack(std::move(callback)));
    else if (callback)
        callback();
}

Routine LoadingScreenManager::FadeThroughBlack(std::function<void()> callback) {
    AnimationUtils::PlayFadeInAnimation(*_blackout);
    co_await WaitSeconds(AnimationUtils::defaultDuration);
    if (callback)
        callback();
    ReturnFreedMemory();
    AnimationUtils::PlayFadeOutAnimation(*_blackout);
}
