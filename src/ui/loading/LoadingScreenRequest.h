#pragma once

#include <functional>
#include <string>

#include "engine/Ref.h"
#include "engine/Routine.h"
#include "services/core/AvailabilityManager.h"

class LoadingScreenManager;

struct LoadingScreenOptions {
    // Without fading in, or out.
    bool IsImmediate = false;
    bool EndsImmediately = false;
    // What lies behind the screen stays in sight; the lamp and its text are left out. Each only when all who ask want
    // it.
    bool HasClearBg = false;
    bool HasClearFg = false;
    // Seconds until the lamp comes.
    float FgDelay = 1;
    // Nothing is awaited, so that the screen never stays too long.
    bool IsBackdrop = false;
};

// Shows the loading screen while it lives, so that it also goes when the work is given up. Scenes that have no loading
// screen do without.
class LoadingScreenRequest {
public:
    // `requester` is for those who look for the one that keeps the screen up.
    explicit LoadingScreenRequest(const std::string& requester, const LoadingScreenOptions& options = {});
    LoadingScreenRequest(const LoadingScreenRequest&) = delete;
    ~LoadingScreenRequest();

    // Keeps the screen up while another scene is loaded, or until the client ends.
    static void UntilSceneEnds(const std::string& requester, const LoadingScreenOptions& options = {});

    // What a player who has waited too long may do instead. Without it, the client starts anew.
    void SetWayBack(std::function<void()> goBack) const;
    // Ends with what is waited for, or when the player has waited too long and goes back:
    //
    //     Answer<bool> deleted;
    //     inventory->DeleteDeck(deck, deleted);
    //     co_await waiting.For(deleted);
    //     if (!deleted.IsGiven()) ...
    RoutineWait For(const RoutineWait& awaited) const;
    void SetLabelText(const std::string& text) const;
    void SetProgress(int current, int maximum) const;

private:
    Ref<LoadingScreenManager> _screen;
    std::string _name;
    bool _endsImmediately;
};
