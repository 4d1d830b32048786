#include "rules/state/ServerCardCatalog.h"

#include "config/GameManager.h"
#include "rules/NotBuilt.h"

ServerCardCatalog::ServerCardCatalog(RandomIntegerGenerator& randomGenerator)
    : _randomGenerator(randomGenerator), _content(GameManager::Instance().Config) {}

ServerCardCatalog::~ServerCardCatalog() {}

void ServerCardCatalog::CreatePlayerGameZones(PlayerUniqueId ownerNetworkId,
                                              const std::vector<Ptr<GameZone>>& zoneConfigurationList,
                                              const GameZoneOverrideList* overrides) {
    NotBuilt("ServerCardCatalog.CreatePlayerGameZones");
}

ServerCard* ServerCardCatalog::FindServerCard(CardInstanceId id) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindServerCard");
}

ServerCard* ServerCardCatalog::FindServerCard(CardNetUid netUid) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindServerCard");
}

ServerCard* ServerCardCatalog::FindStaticCard(CardInstanceId id) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindStaticCard");
}

ServerCard* ServerCardCatalog::FindDynamicCard(CardInstanceId id) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindDynamicCard");
}

ServerCard* ServerCardCatalog::FindDynamicCard(CardNetUid netUid) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindDynamicCard");
}

GameZone* ServerCardCatalog::FindGameZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const {
    return NotBuilt<GameZone*>("ServerCardCatalog.FindGameZone");
}

GameZone* ServerCardCatalog::FindGameZoneThatContainsCardInstance(const ServerCard& card) const {
    return NotBuilt<GameZone*>("ServerCardCatalog.FindGameZoneThatContainsCardInstance");
}

GameZoneName ServerCardCatalog::FindNameOfZoneThatContainsCardInstance(const ServerCard& card) const {
    return NotBuilt<GameZoneName>("ServerCardCatalog.FindNameOfZoneThatContainsCardInstance");
}

GameZoneType ServerCardCatalog::FindZoneTypeThatContainsCardInstance(const ServerCard& card) const {
    return NotBuilt<GameZoneType>("ServerCardCatalog.FindZoneTypeThatContainsCardInstance");
}

bool ServerCardCatalog::GameZoneTypeIsOutOfGame(GameZoneType gameZoneType) {
    return NotBuilt<bool>("ServerCardCatalog.GameZoneTypeIsOutOfGame");
}

bool ServerCardCatalog::IsCemeteryZone(GameZoneName zoneName) {
    return NotBuilt<bool>("ServerCardCatalog.IsCemeteryZone");
}

CardList ServerCardCatalog::GatherCardsInZone(Predicate predicate, PlayerUniqueId ownerNetworkId,
                                              GameZoneName zoneName) const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherCardsInZone");
}

CardList ServerCardCatalog::GatherCardsInZone(Predicate predicate, GameZoneName zoneName) const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherCardsInZone");
}

CardList ServerCardCatalog::GatherCardsInZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherCardsInZone");
}

CardList ServerCardCatalog::GatherCardList(Predicate predicate) const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherCardList");
}

CardList ServerCardCatalog::GatherCardList() const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherCardList");
}

CardList ServerCardCatalog::GatherDynamicCardList() const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherDynamicCardList");
}

CardList ServerCardCatalog::GatherInPlayCardList() const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherInPlayCardList");
}

ServerCard* ServerCardCatalog::GetFirstMatchingCard(Predicate predicate, PlayerUniqueId ownerNetworkId,
                                                    GameZoneName zoneName) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.GetFirstMatchingCard");
}

ServerCard* ServerCardCatalog::FindCardInDynamicZone(Predicate predicate, PlayerUniqueId ownerNetworkId,
                                                     GameZoneName zoneName) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindCardInDynamicZone");
}

bool ServerCardCatalog::ExistsInZone(Predicate predicate, const ServerCard& serverCard, GameZoneType zoneType) const {
    return NotBuilt<bool>("ServerCardCatalog.ExistsInZone");
}

bool ServerCardCatalog::ExistsInDynamicZone(Predicate predicate, const ServerCard& dynamicCard,
                                            GameZoneType zoneType) const {
    return NotBuilt<bool>("ServerCardCatalog.ExistsInDynamicZone");
}

CardList ServerCardCatalog::GatherDiscardableCardsInZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName,
                                                         int32_t laneIndex) const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherDiscardableCardsInZone");
}

ServerCard* ServerCardCatalog::FindAvatar(PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindAvatar");
}

ServerCard* ServerCardCatalog::FindItemBearer(const ServerCard& item) const {
    return NotBuilt<ServerCard*>("ServerCardCatalog.FindItemBearer");
}

CardList ServerCardCatalog::GatherItemsOf(const ServerCard& creature) const {
    return NotBuilt<CardList>("ServerCardCatalog.GatherItemsOf");
}

int32_t ServerCardCatalog::FindCardCount(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<int32_t>("ServerCardCatalog.FindCardCount");
}

int32_t ServerCardCatalog::FindCardCountInDeck(PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<int32_t>("ServerCardCatalog.FindCardCountInDeck");
}

int32_t ServerCardCatalog::FindCardCountInLane(GameZoneName zoneName, CardLaneType laneType,
                                               PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<int32_t>("ServerCardCatalog.FindCardCountInLane");
}

bool ServerCardCatalog::IsLaneFull(GameZoneName zoneName, int32_t laneIndex, PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<bool>("ServerCardCatalog.IsLaneFull");
}

int32_t ServerCardCatalog::GetEmptySlotsInZone(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<int32_t>("ServerCardCatalog.GetEmptySlotsInZone");
}

int32_t ServerCardCatalog::FindLaneCount(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<int32_t>("ServerCardCatalog.FindLaneCount");
}

bool ServerCardCatalog::IsZoneAtLimit(const GameZone* zone) {
    return NotBuilt<bool>("ServerCardCatalog.IsZoneAtLimit");
}

GameZone::Position ServerCardCatalog::FindCardPosition(const ServerCard& card) const {
    return NotBuilt<GameZone::Position>("ServerCardCatalog.FindCardPosition");
}

GameZone::Position ServerCardCatalog::FindInsertionPosition(PlayerUniqueId ownerNetworkId, GameZoneName gameZoneName,
                                                            int32_t laneIndex, CardInsertionType insertionType) const {
    return NotBuilt<GameZone::Position>("ServerCardCatalog.FindInsertionPosition");
}

CardAdjacencyType ServerCardCatalog::FindCardAdjacencyInZone(const ServerCard& anchorCard, const ServerCard& searchCard,
                                                             int32_t distanceThreshold) const {
    return NotBuilt<CardAdjacencyType>("ServerCardCatalog.FindCardAdjacencyInZone");
}

void ServerCardCatalog::ShuffleCardsInZone(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) {
    NotBuilt("ServerCardCatalog.ShuffleCardsInZone");
}

BoardLaneMask ServerCardCatalog::GatherAllBoardLanesMask(PlayerUniqueId ownerNetworkId,
                                                         GameZoneName gameZoneName) const {
    return NotBuilt<BoardLaneMask>("ServerCardCatalog.GatherAllBoardLanesMask");
}

BoardLaneMask ServerCardCatalog::GatherFilledBoardLanesMask(PlayerUniqueId ownerNetworkId,
                                                            GameZoneName gameZoneName) const {
    return NotBuilt<BoardLaneMask>("ServerCardCatalog.GatherFilledBoardLanesMask");
}

BoardLaneMask ServerCardCatalog::GatherOpenCreatureBoardLanesMask(PlayerUniqueId ownerNetworkId) const {
    return NotBuilt<BoardLaneMask>("ServerCardCatalog.GatherOpenCreatureBoardLanesMask");
}

CardLaneType ServerCardCatalog::QueryCreatureBoardLaneType(PlayerUniqueId ownerNetworkId, int32_t laneIndex) const {
    return NotBuilt<CardLaneType>("ServerCardCatalog.QueryCreatureBoardLaneType");
}

CardLaneType ServerCardCatalog::QueryCreatureBoardExtraLaneType(PlayerUniqueId ownerNetworkId,
                                                                int32_t laneIndex) const {
    return NotBuilt<CardLaneType>("ServerCardCatalog.QueryCreatureBoardExtraLaneType");
}

void ServerCardCatalog::DebugIncEffectStack(const ServerCard* actingCard, EffectTriggerType triggerType) {
    NotBuilt("ServerCardCatalog.DebugIncEffectStack");
}

void ServerCardCatalog::DebugIncAuraStack(CardSpan affectedCards) {
    NotBuilt("ServerCardCatalog.DebugIncAuraStack");
}

EffectDepth::EffectDepth(ServerCardCatalog& catalog, const ServerCard* actingCard, EffectTriggerType triggerType)
    : _catalog(catalog) {
    catalog.DebugIncEffectStack(actingCard, triggerType);
}

AuraDepth::AuraDepth(ServerCardCatalog& catalog, CardSpan affectedCards) : _catalog(catalog) {
    catalog.DebugIncAuraStack(affectedCards);
}
