#pragma once

#include <optional>
#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/matches/EventDescription.h"

class EventsLandingWin;
class EventsLeaderboardWin;
class EventsRankRewardsWin;
class EventsWinRewardsWin;

// The pages of the current event, which the navigation brings in turn. They get their data also while they sleep.
class EventsWin : public Component {
    DESCRIBED(EventsWin, Component)

public:
    // The background fades in; otherwise it appears at once.
    bool AnimateBg = true;

    // Raised when the pages need newer data.
    Event<> OnRefreshRequest;

    // Takes none while no event is on.
    void SetData(const Ptr<EventDescriptionStruct>& event);
    void HideBgImage();
    EventsLandingWin& Landing() const { return *_landingWin; }

private:
    void Created() override;
    void Enabled() override { StartRoutine(UpdateRankRoutine()); }
    void Disabled() override { HideBgImage(); }
    void EachFrame() override;
    Routine UpdateRankRoutine();
    void UpdateBackground(const std::string& imageKey);
    void ShowBgImage();

    Ref<SceneObject> _inactiveEventWin;
    // The two guests in the kitchen, which lies behind events without a picture of their own.
    Ref<SceneObject> _players;
    Ref<SceneObject> _pages;
    Ref<EventsLandingWin> _landingWin;
    Ref<EventsWinRewardsWin> _winRewardsWin;
    Ref<EventsRankRewardsWin> _rankRewardsWin;
    Ref<EventsLeaderboardWin> _leaderboardWin;
    Ref<Image> _backgroundImage;

    int64_t _ranking = 0;
    std::optional<std::string> _loadedBgImage;
    bool _isBgShown = false;
    RoutineHandle _bgLoad;
};
