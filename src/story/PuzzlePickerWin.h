#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/progress/CampaignProgress.h"

// The choice of a set of puzzles.
// STAND-IN
class PuzzlePickerWin : public Component {
    DESCRIBED(PuzzlePickerWin, Component)

public:
    // With the campaign and the act.
    Event<int32_t, int32_t> OnPuzzlePicked;

    void Show(const Ptr<IUserCampaignData>&) {}
};
