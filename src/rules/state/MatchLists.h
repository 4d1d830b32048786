#pragma once

#include <span>
#include <vector>

class PlayerState;
class ServerCard;

using CardList = std::vector<ServerCard*>;
// For arguments.
using CardSpan = std::span<ServerCard* const>;
using PlayerSpan = std::span<PlayerState* const>;

// Passes a single card where a call takes several. Not to be kept.
inline CardSpan OneCard(ServerCard* const& card) {
    return CardSpan(&card, 1);
}
