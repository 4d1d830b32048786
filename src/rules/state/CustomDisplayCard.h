#pragma once

#include <memory>

#include "config/match/MatchIds.h"
#include "match/protocol/Messages.h"

// A card that an effect offers in a choice.
struct CustomDisplayCard {
    std::shared_ptr<CcgRpc::HistoryCard> HistoryCard;
    // What choosing it stands for: an effect group, or a place in a deck.
    int32_t CardOrder = 0;
    // The card of the match behind the offer, if there is one.
    ::CardInstanceId CardInstanceId;
};
