#pragma once

#include <functional>
#include <string>

#include "engine/Routine.h"
#include "services/features/matches/Arena.h"

struct CustomDeck;

// What the screens of both arenas ask about a run. The run itself is `Arena::FindRun`.
namespace ArenaUtils {

// The key of the arena's name; for an unknown type, the type itself.
std::string GetTitleKey(ArenaType type);

// The opponent's picture, by its path. Empty when the content has none at all.
std::string GetAvatarImage(const ArenaClientMatch& match);
// The opponent's deck; may be none.
Ptr<CustomDeck> GetMatchDataDeck(const ArenaClientMatch& match);

void ShowError(const std::string& bodyKey, std::function<void()> onConfirmed = {});

// Both give up after 10 seconds.
Routine WaitForAudioToFinish();
// Waits behind the loading screen until the profile shows the tickets for a run.
Routine WaitTicketPurchaseProfileRefresh(std::string requester, std::function<void(int32_t tickets)> onDoneWaiting);

}  // namespace ArenaUtils
