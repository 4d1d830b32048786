#pragma once

#include <functional>

#include "services/features/matches/MatchRecords.h"

// How all screens ask the matchmaking for a match, and tell the player when there is none.
namespace MatchRequest {

// False when it was refused inside the call. An answer to the player's own cancel has `IsCancelled`.
using Answered = std::function<void(const ClientMatchRequestResult& answer)>;
bool Send(const ClientMatchRequest& request, Answered answered);

// Leads to the end of the season, or tells the player. `onDismissed` follows the dialog only.
void ShowRefusal(const ClientMatchRequest& request, const ClientMatchRequestResult& answer,
                 std::function<void()> onDismissed = {});
// Whatever the reason was.
void TellRefusal(const ClientMatchRequest& request, const ClientMatchRequestResult& answer,
                 std::function<void()> onDismissed = {});

}  // namespace MatchRequest
