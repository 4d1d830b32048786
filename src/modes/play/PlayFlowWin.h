#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/progress/CampaignProgress.h"
#include "ui/settings/SettingsData.h"

// The choice of a mode.
// STAND-IN
class PlayFlowWin : public Component {
    DESCRIBED(PlayFlowWin, Component)

public:
    Event<> OnClose;
    Event<SettingsData::PracticeMode> OnPracticeDifficultyPressed;
    // With the campaign, and the act.
    Event<int32_t> OnStoryPressed;
    Event<int32_t, int32_t> OnPuzzlePressed;
    Event<> OnSoloArenaPressed;
    Event<> OnCasualPressed;
    Event<> OnRankedPressed;
    Event<> OnVersusArenaPressed;
    Event<> OnQuickplayPressed;

    void ShowPlayModeSelect() { OnClose(); }
    void ShowVersusModeSelect() { OnClose(); }
    void ShowStorySelect() { OnClose(); }
    void ShowPuzzleSelect(const Ptr<IUserCampaignData>&) { OnClose(); }
};
