#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/Singleton.h"
#include "ui/loading/LoadingScreenRequest.h"

class LoadingWin;
class UIPopupWindow;

// The loading screen of everybody: it shows as long as at least one requester wants it. LoadingScreenRequest asks for
// it while it lives.
class LoadingScreenManager : public Singleton<LoadingScreenManager> {
    DESCRIBED(LoadingScreenManager, Component)

public:
    static bool IsLoadingWinAvailable() { return Instance() && Instance()->_loadingWin; }
    const Ref<::LoadingWin>& LoadingWin() const { return _loadingWin; }

    // Notes that somebody wants the screen, or no longer. LoadingScreenRequest does both in time.
    void SetLoadingWinActive(bool isActive, const std::string& requester, const LoadingScreenOptions& options = {});
    // The names of those who want the screen now.
    std::vector<std::string> Requesters() const;
    // False from the moment when it begins to fade out.
    bool IsShown() const;
    // For a scene that has begun behind the loading screen: the screen goes now, unless somebody wants it.
    static void UncoverScene();

    // Calls back while the screen is black; at once in a scene without a loading screen.
    static void Blackout(std::function<void()> callback);
    // How far the scene is hidden now: at 1 nothing of it can be seen.
    static float Opacity();

private:
    friend class LoadingScreenRequest;

    struct Request {
        LoadingScreenOptions Options;
        // By the monotonic clock.
        std::chrono::nanoseconds WaitsSince;
        std::function<void()> GoBack = {};
    };

    void EachFrame() override;
    bool IsPlayerBusy() const;
    void OfferWayOut(const std::string& requester);
    void KeepWaiting();
    void FollowRequests(bool isImmediate, float fgDelay);
    void ComeToFront();
    void FadeIn(bool isImmediate, float fgDelay);
    void FadeOut(bool isImmediate);
    void KeepPointerWhileSeen();
    Routine FadeThroughBlack(std::function<void()> callback);

    Ref<::LoadingWin> _loadingWin;
    Ref<SceneObject> _blackout;

    // The requests that keep the screen up, by the names of the requesters.
    std::map<std::string, Request> _loadRequests;
    // The request that takes too long, and the dialog about it.
    std::string _stuckRequester;
    Ref<UIPopupWindow> _wayOut;
    bool _isAnimatingOut = false;
};
