#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/Singleton.h"

class LoadingWin;

// The loading screen of everybody: it shows as long as at least one requester wants it. LoadingScreenRequest asks for
// it while it lives.
class LoadingScreenManager : public Singleton<LoadingScreenManager> {
    DESCRIBED(LoadingScreenManager, Component)

public:
    static bool IsLoadingWinAvailable();
    const Ref<::LoadingWin>& LoadingWin() const { return _loadingWin; }

    // Each requester, by its name or the id of its component, takes back its own wish only. The background is clear
    // when all who ask want it so, and likewise what lies before it.
    void SetLoadingWinActive(bool isActive, const std::string& idStr, bool isImmediate, bool hasClearBg,
                             bool hasClearFg, float fgDelay);
    void SetLoadingWinActive(bool isActive, uint64_t id, bool isImmediate, bool hasClearBg, bool hasClearFg,
                             float fgDelay);

    // Between a flat menu and one with things in the world, the change happens in the dark.
    static bool ShouldBlackout(std::string_view fromStateName, std::string_view toStateName);
    // Calls back while the screen is black.
    void Blackout(std::function<void()> callback);

private:
    struct Request {
        bool HasClearBg = false;
        bool HasClearFg = false;
    };

    void FadeIn(bool isImmediate, float fgDelay);
    void FadeOut(bool isImmediate);
    Routine FadeThroughBlack(std::function<void()> callback);

    Ref<::LoadingWin> _loadingWin;
    Ref<SceneObject> _blackout;

    // Of those who want it now.
    std::map<std::string, Request> _loadRequests;
    bool _isAnimatingOut = false;
};
