#pragma once

#include <string>

#include "config/match/MatchMode.h"
#include "engine/Event.h"
#include "engine/Singleton.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/settings/LastMatch.h"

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
    // The request for a match of a story was refused, dropped or cancelled.
    Event<> OnStoryMatchLost;

private:
    void OnRegistration() override;
    void FirstFrame() override;
    void ListenTo(StoryState& story);
    void HandleStateEntered(const SceneObject& state);

    void HandleOnDeckFromPlayWin();
    void HandleOnMatchSeek(MatchType matchType, MatchMode matchMode, const std::string& friendOuid);
    Routine WaitForStoryMatch();
    void HandleOnPlayerCancelled(PlayModeType mode);
    void HandleOnPlayWinBack();

    Ref<PlayWin> _playWinDesktop;
    Ref<PlayWin> _playWinMobile;
    Ref<MatchSeekingWin> _matchSeekingWin;

    Ref<PlayWin> _playWin;
    RoutineHandle _storyWait;
};
