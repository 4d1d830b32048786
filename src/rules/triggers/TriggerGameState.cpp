#include "rules/triggers/TriggerGameState.h"

#include <algorithm>

#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"

PlayerState* FindOwner(const ServerCard* card, PlayerSpan players) {
    if (!card)
        return nullptr;
    auto owner = std::ranges::find(players, card->OwnerNetId, &PlayerState::NetId);
    return owner == players.end() ? nullptr : *owner;
}

PlayerState* TriggerGameState::FindPlayer(PlayerUniqueId id) const {
    auto found = std::ranges::find(Players, id, &PlayerState::NetId);
    return found == Players.end() ? nullptr : *found;
}

PlayerState* TriggerGameState::FindOtherPlayer(PlayerUniqueId id) const {
    auto found = std::ranges::find_if(Players, [&](const PlayerState* player) { return player->NetId != id; });
    return found == Players.end() ? nullptr : *found;
}

PlayerState* TriggerGameState::FindTurnPlayer() const {
    auto found = std::ranges::find(Players, true, &PlayerState::IsMyTurn);
    return found == Players.end() ? nullptr : *found;
}
