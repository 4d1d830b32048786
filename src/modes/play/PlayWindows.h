#pragma once

#include <functional>
#include <string>

#include "config/match/MatchMode.h"
#include "engine/Event.h"
#include "engine/Singleton.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/settings/PlayModeType.h"

class MatchSeekingWin;
class PlayWin;
class StoryState;

// The play window and the wait for a match, which all screens share, and what follows when the player leaves them.
class PlayWindows : public Singleton<PlayWindows> {
    DESCRIBED(PlayWindows, Component)

public:
    // The play window for the layout of this device.
    const Ref<PlayWin>& GetPlayWin() const { return _playWin; }
    const Ref<MatchSeekingWin>& Seeking() const { return _matchSeekingWin; }
    bool IsAnyOpen() const;
    // Whether the menus were left with that mode's choice of a deck open, or for a match that it led to. True only
    // once, because the caller opens that choice again.
    static bool TakeLeftOpen(PlayModeType mode);
    // The mode whose choice of a deck is open, or was when the player left the menus.
    static PlayModeType LeftOpen();
    // For a way that leads right to that choice, or back to the mode's own screen. None forgets the last one.
    static void LeaveOpen(PlayModeType mode);
    // Raised when the request for a match of a story was refused, dropped or cancelled.
    Event<> OnStoryMatchLost;
    // Whether the main menu's greetings end with the choice between casual, ranked and arena. Some of them lead
    // elsewhere, so this waits for a visit that gets so far.
    bool ShowPlayFlowVsOnEnable = false;

private:
    void OnRegistration() override;
    void FirstFrame() override;
    void RememberWhatIsOpen();
    void ListenTo(StoryState& story);
    void HandleStateEntered(const SceneObject& state);

    void LeaveForDeck(const std::function<void()>& open);
    void HandleOnMatchSeek(MatchType matchType, MatchMode matchMode, const std::string& friendOuid);
    Routine WaitForStoryMatch();
    void HandleOnPlayWinBack();

    // Only the one for this device stays; it is also `_playWin`.
    Ref<PlayWin> _playWinDesktop;
    Ref<PlayWin> _playWinMobile;
    Ref<MatchSeekingWin> _matchSeekingWin;

    Ref<PlayWin> _playWin;
    RoutineHandle _storyWait;
};
