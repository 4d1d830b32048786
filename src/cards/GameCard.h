#pragma once

#include <vector>

#include "config/cards/Card.h"
#include "config/match/MatchIds.h"
#include "engine/Component.h"

class ServerCard;

// Lets an object of a scene stand for a card of a match. In reserve.
class GameCard : public Component {
    DESCRIBED(GameCard, Component)

public:
    void SetCardData(::ServerCard& serverCard);
    void ClearCardData();
    // Invalid while it holds no card.
    ::CardInstanceId CardInstanceId() const;
    static std::vector<::CardInstanceId> CopyToCardInstanceIdArray(const std::vector<int32_t>& idList);

    Ptr<Card> BaseCard;
    ::ServerCard* ServerCard = nullptr;
    PlayerUniqueId OwnerNetId;
};
