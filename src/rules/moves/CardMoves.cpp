/*
 * Defines the catalog's moves between zones, to purgatory, to the cemetery and through the
 * deathrattle zone. None of the bodies looks up a zone or touches a card: each hands its name to
 * NotBuilt and passes on the result, if it has one. Callers that need to know whether a card moved
 * must look at the returned GameZoneOperationResult.
 */
#include "rules/state/ServerCardCatalog.h"

#include "rules/NotBuilt.h"

// This overload takes an exact position and can be told to suppress lane change triggers; the next
// one takes a lane and an insertion type instead. Both give NotBuilt the same name, so the text
// does not tell which was called.
GameZoneOperationResult ServerCardCatalog::MoveCard(const TriggerGameState& gameState, GameZoneId fromZoneId,
                                                    GameZoneId toZoneId, CardInstanceId cardInstanceId,
                                                    GameZone::Position position, MoveOperationType operationType,
                                                    bool suppressLaneChangeTriggers) {
    return NotBuilt<GameZoneOperationResult>("ServerCardCatalog.MoveCard");
}

GameZoneOperationResult ServerCardCatalog::MoveCard(const TriggerGameState& gameState, GameZoneId fromZoneId,
                                                    GameZoneId toZoneId, CardInstanceId cardInstanceId,
                                                    int32_t laneIndex, CardInsertionType insertionType,
                                                    MoveOperationType operationType) {
    return NotBuilt<GameZoneOperationResult>("ServerCardCatalog.MoveCard");
}

// The only move here that takes a count and a random generator, and it returns a list of results
// in place of a single one.
std::vector<ServerCardCatalog::MoveCardResult> ServerCardCatalog::MoveCards(
    const TriggerGameState& gameState, GameZoneName fromZoneName, CardInsertionType fromPosition,
    PlayerUniqueId fromOwnerNetworkId, GameZoneId toZoneId, CardInsertionType toPosition, int32_t numberToMove,
    RandomIntegerGenerator& randomGenerator, MoveOperationType operationType) {
    return NotBuilt<std::vector<ServerCardCatalog::MoveCardResult>>("ServerCardCatalog.MoveCards");
}

GameZoneOperationResult ServerCardCatalog::MoveToPurgatory(const TriggerGameState& gameState, ServerCard* dynamicCard,
                                                           MoveOperationType operationType) {
    return NotBuilt<GameZoneOperationResult>("ServerCardCatalog.MoveToPurgatory");
}

// Returns nothing, so unlike with MoveToPurgatory a caller learns no outcome from the call.
void ServerCardCatalog::MoveToCemetery(const TriggerGameState& gameState, ServerCard* dynamicCard,
                                       MoveOperationType operationType) {
    NotBuilt("ServerCardCatalog.MoveToCemetery");
}

ServerCard* ServerCardCatalog::MoveToDeathrattle(const TriggerGameState& gameState, ServerCard* dynamicCard,
                                                 MoveOperationType operationType) {
    return NotBuilt<ServerCard*>("ServerCardCatalog.MoveToDeathrattle");
}

void ServerCardCatalog::FlushDeathrattleZone(const TriggerGameState& gameState) {
    NotBuilt("ServerCardCatalog.FlushDeathrattleZone");
}

// Takes the zones as pointers, where MoveCard takes their ids. PlaceNewCard calls an overload that
// receives the card itself and no source zone, so a new card does not come this way.
GameZoneOperationResult ServerCardCatalog::MoveCardInternal(const TriggerGameState& gameState, GameZone* fromZone,
                                                            GameZone* toZone, CardInstanceId cardInstanceId,
                                                            PlayerUniqueId ownerNetworkId, GameZone::Position position,
                                                            MoveOperationType operationType,
                                                            bool suppressLaneChangeTriggers) {
    return NotBuilt<GameZoneOperationResult>("ServerCardCatalog.MoveCardInternal");
}

GameZoneOperationResult ServerCardCatalog::MoveCardInternal(const TriggerGameState& gameState, GameZone* fromZone,
                                                            GameZone* toZone, CardInstanceId cardInstanceId,
                                                            PlayerUniqueId ownerNetworkId, int32_t laneIndex,
                                                            CardInsertionType insertionType,
                                                            MoveOperationType operationType) {
    return NotBuilt<GameZoneOperationResult>("ServerCardCatalog.MoveCardInternal");
}
