/*
 * Finds players of the match by id, by the card they own or by whose turn it is. The lookups go
 * through the span of players on each call and cache nothing.
 */
#include "rules/triggers/TriggerGameState.h"

#include "base/Lists.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"

PlayerState* FindOwner(const ServerCard* card, PlayerSpan players) {
    // Needed because the owner's id is read from the card.
    if (!card)
        return nullptr;
    return Lists::Find(players, card->OwnerNetId, &PlayerState::NetId);
}

PlayerState* TriggerGameState::FindPlayer(PlayerUniqueId id) const {
    return Lists::Find(Players, id, &PlayerState::NetId);
}

PlayerState* TriggerGameState::FindOtherPlayer(PlayerUniqueId id) const {
    // With ids 1 and 2 in seat order, asking for 2 gives player 1; an id that nobody has gives the
    // first seat.
    return Lists::FindIf(Players, [&](const PlayerState* player) { return player->NetId != id; });
}

PlayerState* TriggerGameState::FindTurnPlayer() const {
    return Lists::Find(Players, true, &PlayerState::IsMyTurn);
}
