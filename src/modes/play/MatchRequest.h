#pragma once

#include <functional>

#include "services/features/matches/MatchRecords.h"

// How all screens ask the matchmaking for a match, and tell the player when there is none.
namespace MatchRequest {

// The answer has `IsCancelled` when the player has cancelled.
using Answered = std::function<void(const ClientMatchRequestResult& answer)>;
// False when `answered` has already heard of a refusal.
bool Send(const ClientMatchRequest& request, Answered answered);

// Leads to the end of the season when that is the reason, and otherwise tells it. Only the dialog calls `onDismissed`.
void HandleRefusal(const ClientMatchRequest& request, const ClientMatchRequestResult& answer,
                   std::function<void()> onDismissed = {});
// Always tells the reason in a dialog.
void TellRefusal(const ClientMatchRequest& request, const ClientMatchRequestResult& answer,
                 std::function<void()> onDismissed = {});

}  // namespace MatchRequest
