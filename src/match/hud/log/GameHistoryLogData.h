#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Enum.h"
#include "cards/ClientPlayerState.h"
#include "config/match/CardLaneType.h"
#include "match/protocol/Messages.h"
#include "match/session/PlayerControllerType.h"

class ClientCard;

// The small icon on an item of the strip.
ENUM(SmallIconType, int32_t, Play, Activate, Attack, LastGasp, Pilfer, Prophecy, Triggered, EquipItem);
// Between the card that acted and those that it reached.
ENUM(DetailActionIconType, int32_t, RightArrow, Attack, EquipItem, None);

// A card that something happened to.
struct GameHistoryLogDetailCard {
    // How the card was before the first and after the last action of the entry.
    Ptr<ClientCard> Original;
    Ptr<ClientCard> Modified;
    // The state of the card's owner.
    Ptr<ClientPlayerState> PlayerState;
    std::string CreatorNameRawLocKey;
    std::set<CcgRpc::HistoryType> ActionTypes;
};

// One thing that happened in a match. Its cards and players are those of its own moment, and never change.
struct GameHistoryLogData : Record {
    // The header that it stands for; the strip knows it by its address.
    std::shared_ptr<const CcgRpc::HistoryItem> Data;
    PlayerControllerType SourcePlayer = PlayerControllerType::Player;
    ::SmallIconType SmallIconType = ::SmallIconType::Play;
    DetailActionIconType ActionIconType = DetailActionIconType::RightArrow;
    // None for the ring, and mostly for a lane.
    Ptr<ClientCard> SourceCard;
    CardLaneType LaneType = CardLaneType::None;
    int32_t LaneIndex = -1;
    Ptr<ClientPlayerState> SourcePlayerState;
    // The name of the card that made the source card.
    std::string CreatorNameRawLocKey;
    // In the order in which they were first touched.
    std::vector<GameHistoryLogDetailCard> AffectedCards;
};
