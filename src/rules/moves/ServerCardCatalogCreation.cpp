/*
 * Creates cards from a CardCreation and keeps the catalog's registry of them. A new card is first
 * made and registered in its owner's purgatory, then given its shown type, and only then moved to
 * the zone it is meant for. The catalog owns the cards, and callers get plain pointers, or null if
 * the card could not be made.
 */
#include "base/Log.h"
#include "config/GameManager.h"
#include "rules/state/ServerCardCatalog.h"

ServerCard* ServerCardCatalog::CreateCard(const TriggerGameState& gameState, const CardCreation& creation,
                                          GameZoneName zoneName, int32_t laneIndex, CardInsertionType insertionType) {
    ServerCard* card = CreateCardAtPosition(gameState, creation, zoneName,
                                            FindInsertionPosition(creation.Owner, zoneName, laneIndex, insertionType));
    // Must follow the creation, which assigns Premium outright. The definition can be null, as a
    // card may be made with the invalid id.
    if (card)
        card->Premium |= card->GetCard() && card->GetCard()->IsPremiumOnly;
    return card;
}

ServerCard* ServerCardCatalog::CreateCardAtPosition(const TriggerGameState& gameState, const CardCreation& creation,
                                                    GameZoneName zoneName, GameZone::Position insertionPosition) {
    // Looking up the zone first means that a missing one leaves no stray card in purgatory.
    GameZone* zone = FindDynamicZone(creation.Owner, zoneName);
    if (!zone)
        return nullptr;
    ServerCard* card =
        CreateCardInPurgatory(creation.CardId, creation.Owner, creation.Creator ? creation.Creator->CardId : 0,
                              creation.PermanentEnchantments);
    if (!card)
        return nullptr;
    card->OverrideCardType(creation.ShownCard.Id);
    // For purgatory itself the card is already in place, and the requested position is not used.
    if (zoneName != PurgatoryZoneName_)
        PlaceNewCard(gameState, *card, *zone, insertionPosition, creation.IsTransformed);
    // Goes by the zone that was asked for, even if the card found no room there.
    card->TransformedInHand |= creation.IsTransformed && zone->ZoneType == GameZoneType::Hand;
    card->Premium = creation.IsPremium;
    return card;
}

CardList ServerCardCatalog::CreateCardList(const TriggerGameState& gameState, std::span<const CardCreation> creations,
                                           GameZoneName zoneName, int32_t laneIndex, CardInsertionType insertionType) {
    CardList cards;
    // The position is looked up anew for each card, after the earlier ones were placed. A failed
    // creation adds a null, so the list keeps the order and length of the request.
    for (const CardCreation& creation : creations)
        cards.push_back(CreateCard(gameState, creation, zoneName, laneIndex, insertionType));
    return cards;
}

std::unique_ptr<ServerCard> ServerCardCatalog::CreateFakeComponentCard(const ServerCard& doubleCard,
                                                                       int32_t cardId) const {
    const GameZone* zone = FindGameZone(doubleCard.OwnerNetId, doubleCard.CurrentGameZoneName);
    if (!zone)
        return nullptr;
    // The caller owns this card. It borrows the ids of the double card and is entered neither in
    // the registry nor in the zone's list, and it starts without enchantments.
    auto component =
        std::make_unique<ServerCard>(doubleCard.InstanceId, doubleCard.NetUid, cardId, doubleCard.OwnerNetId, *zone,
                                     doubleCard.CurrentLaneIndex, EnchantmentList());
    component->Premium = doubleCard.Premium;
    return component;
}

ServerCard* ServerCardCatalog::CreateCardInPurgatory(int32_t cardId, PlayerUniqueId ownerNetworkId,
                                                     int32_t creatorCardId,
                                                     const EnchantmentList& permanentEnchantments) {
    const std::string failure = "CardCatalog card instance creation failed: ";
    GameZone* purgatory = FindDynamicZone(ownerNetworkId, PurgatoryZoneName_);
    if (!purgatory) {
        Log::Error(failure + ToString(PurgatoryZoneName_) + " must exist.");
        return nullptr;
    }
    // The checks come before registration, so a failure leaves the catalog unchanged.
    GameZone::Position position = purgatory->FindInsertionPosition(0, CardInsertionType::Bottom, _randomGenerator);
    if (position.CardIndex == ServerCard::InvalidPositionIndex) {
        Log::Error(failure + ToString(PurgatoryZoneName_) + " must have an infinite capacity.");
        return nullptr;
    }
    if (cardId != UniqueResourceId::InvalidResourceId_ && !GameManager::Instance().GetCard(cardId)) {
        Log::Error(failure + "there is no card " + std::to_string(cardId));
        return nullptr;
    }

    // Ids count from 1: after five cards the next gets 6. They stay unique only as long as cards
    // are never removed from the registry.
    const CardInstanceId id(static_cast<int32_t>(_cards.size()) + 1);
    // Each card has its own allocation, so the reference outlives later growth of the registry.
    ServerCard& card = *_cards.emplace_back(std::make_unique<ServerCard>(
        id, GenerateNewCardNetUid(), cardId, ownerNetworkId, *purgatory, position.LaneIndex, permanentEnchantments));
    card.CreatorCardId = creatorCardId;
    purgatory->InsertCard(id, position);
    RememberNetUid(card);
    card.ReportTriggersTo(_triggerListeners);
    return &card;
}

void ServerCardCatalog::RememberNetUid(ServerCard& card) {
    auto uid = static_cast<size_t>(card.NetUid.Id);
    // The net id is used directly as an index and must not be negative. With four slots, id 6
    // grows the table to seven and leaves slots 4 and 5 null.
    if (uid >= _cardsByNetUid.size())
        _cardsByNetUid.resize(uid + 1);
    _cardsByNetUid[uid] = &card;
}

// A card that finds no room stays out of the game; its makers go on with it all the same.
void ServerCardCatalog::PlaceNewCard(const TriggerGameState& gameState, ServerCard& card, GameZone& zone,
                                     GameZone::Position position, bool transformed) {
    MoveOperationType type = transformed ? MoveOperationType::TransformCard : MoveOperationType::Untyped;
    // A failed move is only logged, so a card returned by CreateCardAtPosition is not proof that
    // it reached its zone.
    if (MoveCardInternal(gameState, card, &zone, card.OwnerNetId, position, type) != GameZoneOperationResult::Succeeded)
        Log::Warning("New card " + card.GetCardName() + " found no place in " + ToString(zone.Name));
}
