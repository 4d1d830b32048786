/*
 * Turns requests for a move into calls of MoveCardInternal: to an exact position, to a lane,
 * several cards at once, or out of the game. MoveOut serves the ways out and aims at the bottom of
 * the zone that belongs to the card's present owner. Death takes two steps: DiscardCard moves the
 * card itself to the Deathrattle zone and puts a copy into the cemetery, and FlushDeathrattleZone
 * then sends the original on to Purgatory.
 */
#include <stdexcept>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/history/HistoryLog.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/TriggerGameState.h"

using enum GameZoneOperationResult;

// Follows the name of the operation in the log. The code writes it when the card pointer is null.
static constexpr const char* MissingCard =
    " called for a card that does not have a NetworkCard component. Cannot process destruction without that.";

// ---- Ways to ask for a move ----

bool ServerCardCatalog::MoveCard(const TriggerGameState& gameState, ServerCard& card, GameZoneId toZoneId,
                                 GameZone::Position position, MoveOperationType operationType, ServerCard* actingCard) {
    // Rejected and Failed both become false here; a caller that must tell them apart needs
    // MoveCardInternal. A zone that is not found ends as Failed there.
    return MoveCardInternal(gameState, card, FindGameZone(toZoneId, card), toZoneId.OwnerUniqueId, position,
                            operationType, actingCard) == Succeeded;
}

bool ServerCardCatalog::MoveCard(const TriggerGameState& gameState, ServerCard& card, GameZoneId toZoneId,
                                 int32_t laneIndex, CardInsertionType insertionType, MoveOperationType operationType) {
    const GameZone* zone = FindGameZone(toZoneId, card);
    if (!zone)
        return false;
    // A move to the cemetery is a discard: the card itself goes to Deathrattle and only its copy
    // arrives here. The lane, insertion type and operation type that were passed in are not used.
    if (zone->Name == GameZoneName::Cemetery)
        return DiscardCard(gameState, card, MoveOperationType::Untyped).Result == Succeeded;
    return MoveCard(gameState, card, toZoneId, zone->FindInsertionPosition(laneIndex, insertionType, _randomGenerator),
                    operationType);
}

// A zone type alone does not name a zone, so the card is asked which zone name the type means for
// it.
GameZone* ServerCardCatalog::FindGameZone(GameZoneId zoneId, const ServerCard& card) const {
    return FindGameZone(zoneId.OwnerUniqueId, card.FindGameZoneName(zoneId.GameZoneType));
}

std::vector<ServerCardCatalog::MoveCardResult> ServerCardCatalog::MoveCards(
    const TriggerGameState& gameState, PlayerUniqueId ownerNetworkId, GameZoneName fromZoneName,
    CardInsertionType fromPosition, GameZoneId toZone, CardInsertionType toPosition, int32_t numberToMove) {
    std::vector<MoveCardResult> moved;
    const GameZone* fromZone = FindGameZone(ownerNetworkId, fromZoneName);
    // Each pass takes from lane 0 anew. Asked for 5 cards from a zone that holds 3, it ends once
    // no card is found. A move that fails still uses up one pass, so the result may be shorter
    // than numberToMove.
    for (int32_t i = 0; fromZone && i < numberToMove; i++) {
        ServerCard* card = FindServerCard(fromZone->GetCard(0, fromPosition, _randomGenerator));
        if (!card)
            break;
        // Place and zone are noted before the move, which overwrites them on the card.
        GameZone::Position place = fromZone->FindCardPosition(card->InstanceId);
        Position previous{card->CurrentGameZoneName, place.LaneIndex,       place.CardIndex,
                          card->CurrentGameZoneType, card->CurrentLaneType, card->CurrentExtraLaneType};
        // When an effect is faster and takes the card elsewhere, the others still go.
        if (MoveCard(gameState, *card, toZone, 0, toPosition))
            moved.push_back({card, previous});
    }
    return moved;
}

// ---- Out of the game ----

GameZoneOperationResult ServerCardCatalog::MoveToPurgatory(const TriggerGameState& gameState, ServerCard* dynamicCard,
                                                           MoveOperationType operationType) {
    return MoveOut(gameState, "MoveToPurgatory", dynamicCard, GameZoneType::Purgatory, operationType);
}

// Moves the card itself and makes no copy, unlike DiscardCard.
void ServerCardCatalog::MoveToCemetery(const TriggerGameState& gameState, ServerCard* dynamicCard,
                                       MoveOperationType operationType) {
    MoveOut(gameState, "MoveToCemetery", dynamicCard, GameZoneType::Cemetery, operationType);
}

GameZoneOperationResult ServerCardCatalog::MoveOut(const TriggerGameState& gameState, const std::string& operation,
                                                   ServerCard* card, GameZoneType zoneType,
                                                   MoveOperationType operationType) {
    if (!card) {
        Log::Error(operation + MissingCard);
        return Failed;
    }
    // The cast also gives null for a card that is in no zone at all, so that case ends here too.
    if (!dynamic_cast<DynamicGameZone*>(FindGameZoneThatContainsCardInstance(*card))) {
        Log::Error(operation + " failure: ServerCard is not in a DynamicGameZone. That breaks GameZone rules.");
        return Failed;
    }
    GameZone* zone = FindGameZone({card->OwnerNetId, zoneType}, *card);
    if (!zone)
        return Failed;
    GameZone::Position bottom = zone->FindInsertionPosition(0, CardInsertionType::Bottom, _randomGenerator);
    return MoveCardInternal(gameState, *card, zone, card->OwnerNetId, bottom, operationType);
}

// Returns the copy in the cemetery, not the card passed in, which now lies in the Deathrattle
// zone.
ServerCard* ServerCardCatalog::MoveToDeathrattle(const TriggerGameState& gameState, ServerCard* dynamicCard) {
    if (dynamicCard)
        return DiscardCard(gameState, *dynamicCard, MoveOperationType::Untyped).Copy;
    Log::Error(std::string("MoveToDeathrattle") + MissingCard);
    return nullptr;
}

ServerCardCatalog::DiscardResult ServerCardCatalog::DiscardCard(const TriggerGameState& gameState, ServerCard& card,
                                                                MoveOperationType operationType) {
    const GameZone* zone = FindGameZoneThatContainsCardInstance(card);
    const std::string name = "ServerCard " + card.GetCardName();
    // Unlike MoveOut, which answers Failed, a discard throws when the card is in no zone or in one
    // that is not dynamic.
    if (!zone) {
        Log::Error("MoveToDeathrattle failure: " + name + " is in null zone.");
        throw std::runtime_error("MoveToDeathrattle failure: " + name + " is in null zone.");
    }
    if (!dynamic_cast<const DynamicGameZone*>(zone)) {
        Log::Error("MoveToDeathrattle failure: " + name + " is not in a DynamicGameZone " + ToString(zone->Name) +
                   ". That breaks GameZone rules.");
        throw std::runtime_error(name + " is in bad zone " + ToString(zone->Name));
    }
    // The card has died already, and has its copy in the cemetery.
    if (zone->ZoneType == GameZoneType::Deathrattle)
        return {Rejected};
    // The move comes before the copy: on the way from the board it writes Died into the card's
    // journal, which the copy then takes over. If the move fails, no copy is made.
    GameZoneOperationResult result =
        MoveOut(gameState, "MoveToDeathrattle", &card, GameZoneType::Deathrattle, operationType);
    return {result, result == Succeeded ? CreateCemeteryCopy(gameState, card) : nullptr};
}

ServerCard* ServerCardCatalog::CreateCemeteryCopy(const TriggerGameState& gameState, ServerCard& card) {
    GameZone* cemetery = FindDynamicZone(card.OwnerNetId, GameZoneName::Cemetery);
    ServerCard* copy =
        cemetery ? CreateCardInPurgatory(card.CardId, card.OwnerNetId, card.CreatorCardId, card.PermanentEnchantments)
                 : nullptr;
    // The original has already moved by now, so a missing cemetery costs only the copy.
    if (!copy)
        return nullptr;
    PlaceNewCard(gameState, *copy, *cemetery,
                 cemetery->FindInsertionPosition(0, CardInsertionType::Bottom, _randomGenerator), false);
    // Done before the history item is built, so that the item shows the copy with all it has taken
    // over.
    copy->FinishCemeteryCreation(card);
    if (gameState.Log) {
        HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_ADD_TO_DISCARD);
        AddFullCard(*item, *copy, *this);
        gameState.Log->AddInstant(item);
    }
    return copy;
}

void ServerCardCatalog::FlushDeathrattleZone(const TriggerGameState& gameState) {
    for (const PlayerZones& player : _zonesPerPlayer) {
        GameZone* zone = FindGameZone(player.Owner, GameZoneName::Deathrattle);
        // The first place is read again on each pass, so each pass must empty it or leave the
        // method; otherwise the loop would not end. That is why an id without a card is removed by
        // hand and a failed move returns, which also leaves the zones of later players unflushed.
        while (zone && zone->GetCard({0, 0}).IsValid()) {
            CardInstanceId id = zone->GetCard({0, 0});
            ServerCard* card = FindDynamicCard(id);
            if (!card) {
                Log::Error("The deathrattle zone held " + ToString(id) + ", which is no card; taken out");
                zone->RemoveCard(id);
                continue;
            }
            // Links outlast the move from the board to Deathrattle, so they are cut here, before
            // the card goes out of the game.
            card->RemoveLinks(*this, LinkBreakReasons::None, gameState.Log);
            if (MoveToPurgatory(gameState, card, MoveOperationType::DeathrattleClean) != Succeeded) {
                Log::Error("Failed to flush deathrattle zone " + card->GetCardName());
                return;
            }
        }
    }
}
