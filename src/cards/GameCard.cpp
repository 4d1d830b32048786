/*
 * Binds a component to one card of a match: the card's static data is looked up by its id, the
 * server card is held by plain pointer, and clearing puts all three fields back to unset.
 */
#include "cards/GameCard.h"

#include "config/GameManager.h"
#include "rules/state/ServerCard.h"

DESCRIBE(GameCard) {}

void GameCard::SetCardData(::ServerCard& serverCard) {
    BaseCard = GameManager::Instance().GetCard(serverCard.CardId);
    ServerCard = &serverCard;
    OwnerNetId = serverCard.OwnerNetId;
}

void GameCard::ClearCardData() {
    BaseCard = nullptr;
    ServerCard = nullptr;
    OwnerNetId = PlayerUniqueId::GetInvalid();
}

CardInstanceId GameCard::CardInstanceId() const {
    return ServerCard ? ServerCard->InstanceId : ::CardInstanceId::GetInvalid();
}

std::vector<CardInstanceId> GameCard::CopyToCardInstanceIdArray(const std::vector<int32_t>& idList) {
    return {idList.begin(), idList.end()};
}
