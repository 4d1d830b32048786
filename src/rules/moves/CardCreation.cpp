/*
 * Defines the catalog's creation calls that take each property of the new card as a separate
 * argument. The bodies read none of those arguments and change no catalog state: each passes its
 * own name to NotBuilt and returns what that gives, in the declared type. The overloads that take
 * a CardCreation follow a path of their own, through CreateCardInPurgatory and PlaceNewCard, and
 * do not pass through here.
 */
#include "rules/state/ServerCardCatalog.h"

#include "rules/NotBuilt.h"

// The argument list alone separates this from the overload that takes a CardCreation, so a change
// to either signature can alter which one a call picks.
ServerCard* ServerCardCatalog::CreateCard(const TriggerGameState& gameState, int32_t cardId, bool premium,
                                          GameZoneName zoneName, int32_t laneIndex, CardInsertionType insertionType,
                                          PlayerUniqueId ownerNetworkId, const ServerCard* creator,
                                          const EnchantmentList& permanentEnchantments) {
    // The result type has to be spelled out, as the text argument says nothing about it. The text
    // is not tied to the method by the compiler, so a rename must change both.
    return NotBuilt<ServerCard*>("ServerCardCatalog.CreateCard");
}

ServerCard* ServerCardCatalog::CreateCardAtPosition(const TriggerGameState& gameState, int32_t cardId, bool premium,
                                                    GameZoneName zoneName, GameZone::Position insertionPosition,
                                                    PlayerUniqueId ownerNetworkId,
                                                    UniqueResourceId postCreationOverrideId, const ServerCard* creator,
                                                    const EnchantmentList& permanentEnchantments, bool transformed) {
    return NotBuilt<ServerCard*>("ServerCardCatalog.CreateCardAtPosition");
}

ServerCard* ServerCardCatalog::CreateToken(const TriggerGameState& gameState, const ServerCard* creator, int32_t cardId,
                                           bool premium, GameZoneName zoneName, int32_t laneIndex,
                                           CardInsertionType cardInsertionType, PlayerUniqueId ownerNetworkId,
                                           const EnchantmentList& permanentEnchantments) {
    return NotBuilt<ServerCard*>("ServerCardCatalog.CreateToken");
}

ServerCard* ServerCardCatalog::CreateTokenAtPosition(const TriggerGameState& gameState, const ServerCard* creator,
                                                     int32_t cardId, UniqueResourceId postCreationOverrideId,
                                                     bool premium, GameZoneName zoneName,
                                                     GameZone::Position insertionPosition,
                                                     PlayerUniqueId ownerNetworkId,
                                                     const EnchantmentList& permanentEnchantments, bool transformed) {
    return NotBuilt<ServerCard*>("ServerCardCatalog.CreateTokenAtPosition");
}

// Ids and premium flags come as two separate lists here, whereas the overload over CardCreation
// keeps both in one entry per card.
CardList ServerCardCatalog::CreateCardList(const TriggerGameState& gameState, const std::vector<int32_t>& cardIds,
                                           const std::vector<bool>& premiums, GameZoneName zoneName,
                                           PlayerUniqueId ownerNetworkId, int32_t laneIndex,
                                           CardInsertionType insertionType) {
    return NotBuilt<CardList>("ServerCardCatalog.CreateCardList");
}

std::unique_ptr<ServerCard> ServerCardCatalog::CreateFakeComponentCard(const ServerCard& doubleCard,
                                                                       int32_t cardId) const {
    return NotBuilt<std::unique_ptr<ServerCard>>("ServerCardCatalog.CreateFakeComponentCard");
}

// A different method from CreateCardInPurgatory, which is the one that registers a card and gives
// it its ids.
ServerCard* ServerCardCatalog::Internal_CreateCardInPurgatory(int32_t cardId, PlayerUniqueId ownerNetworkId,
                                                              int32_t creatorCardId,
                                                              const EnchantmentList& permanentEnchantments) {
    return NotBuilt<ServerCard*>("ServerCardCatalog.Internal_CreateCardInPurgatory");
}
