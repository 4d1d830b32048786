#pragma once

#include <string>

#include "match/session/PlayerControllerType.h"

class BoardState;

// What a spectator reads where a player is spoken to.
namespace WatcherTexts {

std::string WhoChooses(const BoardState& board, PlayerControllerType side);
std::string WhoseTurn(const BoardState& board, PlayerControllerType side);
// Fits the button that ends the turn.
std::string WhoseTurnInShort(const BoardState& board, PlayerControllerType side);
std::string WhosePile(const BoardState& board, PlayerControllerType side);
std::string WhoseDeckAndHand(const BoardState& board, PlayerControllerType side, int32_t deckCount, int32_t handCount);
std::string WhoseHandIsFull(const BoardState& board, PlayerControllerType side);
std::string WhoseDeckIsEmpty(const BoardState& board, PlayerControllerType side);

}  // namespace WatcherTexts
