#pragma once

#include "app/State.h"

class PlayWin;

// A story: its chapters and its map.
// STAND-IN
class StoryState : public State {
    DESCRIBED(StoryState, State)

public:
    static void SetSelectedCampaignId(int32_t) {}
    static void SetSelectedActId(int32_t) {}
    static int32_t GetSelectedGampaignId() { return 0; }
    void SetPlayWin(const Ref<PlayWin>&) {}
};
