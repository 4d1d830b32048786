#pragma once

#include "base/Ptr.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/settings/PlayModeType.h"

// The last match that the player asked for, to be played once more.
struct RetryMatchRequestData : Record {
    bool IsRetryRequested = false;
    ClientMatchRequest Request;
    // What the menus open again after it; none for what leads back by itself.
    PlayModeType Reopens = PlayModeType::None;

    // Forgets all but the deck and the event.
    void Clear();
};
