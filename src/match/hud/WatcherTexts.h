#pragma once

#include <string>

#include "match/session/PlayerControllerType.h"

class BoardState;

// What a spectator reads where a player is spoken to.
namespace WatcherTexts {

// A text that needs nothing but the player's name.
std::string About(const BoardState& board, PlayerControllerType side, const char* key);
std::string WhoChooses(const BoardState& board, PlayerControllerType side);
// Whose turn it is, or who has to choose in the other one's. Fits the button that ends the turn.
std::string WhoActsInShort(const BoardState& board, PlayerControllerType side);
std::string WhoseDeckAndHand(const BoardState& board, PlayerControllerType side, int32_t deckCount, int32_t handCount);

}  // namespace WatcherTexts
