#pragma once

#include "base/Ptr.h"
#include "services/features/matches/MatchRecords.h"

// The last match that the player asked for, to be played once more.
struct RetryMatchRequestData : Record {
    bool IsRetryRequested = false;
    ClientMatchRequest Request;

    // Forgets all but the deck and the event.
    void Clear();
};
