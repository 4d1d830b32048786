#include "base/Log.h"
#include "config/GameManager.h"
#include "rules/state/ServerCardCatalog.h"

ServerCard* ServerCardCatalog::CreateCard(const TriggerGameState& gameState, int32_t cardId, bool premium,
                                          GameZoneName zoneName, int32_t laneIndex, CardInsertionType insertionType,
                                          PlayerUniqueId ownerNetworkId, const ServerCard* creator,
                                          const EnchantmentList& permanentEnchantments) {
    GameZone* zone = FindDynamicZone(ownerNetworkId, zoneName);
    if (!zone)
        return nullptr;
    ServerCard* card =
        CreateCardInPurgatory(cardId, ownerNetworkId, creator ? creator->CardId : 0, permanentEnchantments);
    if (!card)
        return nullptr;
    if (zoneName != PurgatoryZoneName_)
        PlaceNewCard(gameState, *card, *zone, zone->FindInsertionPosition(laneIndex, insertionType, _randomGenerator),
                     false);
    card->Premium |= premium;
    return card;
}

ServerCard* ServerCardCatalog::CreateCardAtPosition(const TriggerGameState& gameState, int32_t cardId, bool premium,
                                                    GameZoneName zoneName, GameZone::Position insertionPosition,
                                                    PlayerUniqueId ownerNetworkId,
                                                    UniqueResourceId postCreationOverrideId, const ServerCard* creator,
                                                    const EnchantmentList& permanentEnchantments, bool transformed) {
    GameZone* zone = FindDynamicZone(ownerNetworkId, zoneName);
    if (!zone)
        return nullptr;
    ServerCard* card =
        CreateCardInPurgatory(cardId, ownerNetworkId, creator ? creator->CardId : 0, permanentEnchantments);
    if (!card)
        return nullptr;
    card->OverrideCardType(postCreationOverrideId.Id);
    if (zoneName != PurgatoryZoneName_)
        PlaceNewCard(gameState, *card, *zone, insertionPosition, transformed);
    card->TransformedInHand |= transformed && zone->ZoneType == GameZoneType::Hand;
    card->Premium = premium;
    return card;
}

ServerCard* ServerCardCatalog::CreateToken(const TriggerGameState& gameState, const ServerCard* creator, int32_t cardId,
                                           bool premium, GameZoneName zoneName, int32_t laneIndex,
                                           CardInsertionType cardInsertionType, PlayerUniqueId ownerNetworkId,
                                           const EnchantmentList& permanentEnchantments) {
    return CreateCard(gameState, cardId, premium, zoneName, laneIndex, cardInsertionType, ownerNetworkId, creator,
                      permanentEnchantments);
}

ServerCard* ServerCardCatalog::CreateTokenAtPosition(const TriggerGameState& gameState, const ServerCard* creator,
                                                     int32_t cardId, UniqueResourceId postCreationOverrideId,
                                                     bool premium, GameZoneName zoneName,
                                                     GameZone::Position insertionPosition,
                                                     PlayerUniqueId ownerNetworkId,
                                                     const EnchantmentList& permanentEnchantments, bool transformed) {
    return CreateCardAtPosition(gameState, cardId, premium, zoneName, insertionPosition, ownerNetworkId,
                                postCreationOverrideId, creator, permanentEnchantments, transformed);
}

CardList ServerCardCatalog::CreateCardList(const TriggerGameState& gameState, const std::vector<int32_t>& cardIds,
                                           const std::vector<bool>& premiums, GameZoneName zoneName,
                                           PlayerUniqueId ownerNetworkId, int32_t laneIndex,
                                           CardInsertionType insertionType) {
    CardList cards;
    for (size_t i = 0; i < cardIds.size(); i++)
        cards.push_back(CreateCard(gameState, cardIds[i], i < premiums.size() && premiums[i], zoneName, laneIndex,
                                   insertionType, ownerNetworkId, nullptr));
    return cards;
}

std::unique_ptr<ServerCard> ServerCardCatalog::CreateFakeComponentCard(const ServerCard& doubleCard,
                                                                       int32_t cardId) const {
    const GameZone* zone = FindGameZone(doubleCard.OwnerNetId, doubleCard.CurrentGameZoneName);
    if (!zone)
        return nullptr;
    auto component = std::make_unique<ServerCard>(doubleCard.InstanceId, cardId, doubleCard.OwnerNetId,
                                                  UniqueResourceId::InvalidResourceId_, *zone,
                                                  doubleCard.CurrentLaneType, doubleCard.CurrentExtraLaneType,
                                                  doubleCard.CurrentLaneIndex, doubleCard.NetUid, EnchantmentList());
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
    GameZone::Position position = purgatory->FindInsertionPosition(0, CardInsertionType::Bottom, _randomGenerator);
    if (position.CardIndex == ServerCard::InvalidPositionIndex) {
        Log::Error(failure + ToString(PurgatoryZoneName_) + " must have an infinite capacity.");
        return nullptr;
    }
    if (cardId != UniqueResourceId::InvalidResourceId_ && !GameManager::Instance().GetCard(cardId)) {
        Log::Error(failure + "there is no card " + std::to_string(cardId));
        return nullptr;
    }

    const ICardLane& lane = *purgatory->LaneList[position.LaneIndex];
    CardInstanceId id(static_cast<int32_t>(_cards.size()) + 1);
    _cards.push_back(std::make_unique<ServerCard>(id, cardId, ownerNetworkId, creatorCardId, *purgatory, lane.LaneType,
                                                  lane.ExtraLaneType, position.LaneIndex, GenerateNewCardNetUid(),
                                                  permanentEnchantments));
    purgatory->InsertCard(id, position);
    RememberNetUid(*_cards.back());
    _cards.back()->ReportTriggersTo(_triggerListeners);
    return _cards.back().get();
}

void ServerCardCatalog::RememberNetUid(ServerCard& card) {
    auto uid = static_cast<size_t>(card.NetUid.Id);
    if (uid >= _cardsByNetUid.size())
        _cardsByNetUid.resize(uid + 1);
    _cardsByNetUid[uid] = &card;
}

// A card that finds no room stays out of the game; its makers go on with it all the same.
void ServerCardCatalog::PlaceNewCard(const TriggerGameState& gameState, ServerCard& card, GameZone& zone,
                                     GameZone::Position position, bool transformed) {
    MoveOperationType type = transformed ? MoveOperationType::TransformCard : MoveOperationType::Untyped;
    if (MoveCardInternal(gameState, card, &zone, card.OwnerNetId, position, type, false) !=
        GameZoneOperationResult::Succeeded)
        Log::Warning("New card " + card.GetCardName() + " found no place in " + ToString(zone.Name));
}
