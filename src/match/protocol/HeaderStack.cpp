/*
 * Closes open events and rebuilds the stack from a full state by replaying its past.
 */
#include "match/protocol/HeaderStack.h"

#include "base/Log.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"

bool HeaderStack::Close() {
    if (_headers.empty())
        return false;
    _headers.pop_back();
    return true;
}

void HeaderStack::Restore(const Item& fullState) {
    const auto& past = fullState->full_game_state().history_queue().queue();
    if (past.empty())
        return;
    _headers.clear();
    // Header, header, footer leaves one event open. A footer too many is logged and skipped, and
    // the replay goes on.
    for (const auto& item : past) {
        if (HistoryUtilities::IsHeader(item.type()))
            Open(fullState);
        else if (HistoryUtilities::IsFooter(item.type()) && !Close())
            Log::Error("Incorrect number of footers in fullgamestate historyqueue");
    }
}
