#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>

#include "base/Fields.h"
#include "config/match/GameZoneName.h"

// A number that names one thing of a match. Ids of different things never compare.
template <class Thing>
struct MatchId {
    int32_t Id = 0;

    constexpr MatchId() = default;
    constexpr explicit MatchId(int32_t id) : Id(id) {}

    constexpr bool IsValid() const { return Id != 0; }
    static constexpr Thing GetInvalid() { return Thing(0); }

    friend constexpr bool operator==(const Thing& a, const Thing& b) { return a.Id == b.Id; }
    friend std::string ToString(const Thing& id) { return std::to_string(id.Id); }
};

// A card inside the rules of a match.
struct CardInstanceId : MatchId<CardInstanceId> {
    DESCRIBED(CardInstanceId)
    using MatchId::MatchId;
    static constexpr int32_t InvalidCardInstanceId_ = 0;
};

// A card as the players of a match know it.
struct CardNetUid : MatchId<CardNetUid> {
    using MatchId::MatchId;
    static constexpr int32_t InvalidCardNetUid_ = 0;
};

struct PlayerUniqueId : MatchId<PlayerUniqueId> {
    using MatchId::MatchId;
    static constexpr int32_t InvalidPlayerUniqueId_ = 0;
};

// One lane of one zone of a player.
struct LaneIdentifier {
    GameZoneName ZoneName = GameZoneName::None;
    PlayerUniqueId ZonePlayer;
    int32_t LaneIndex = 0;

    bool IsValid() const { return ZoneName != GameZoneName::None; }
    static LaneIdentifier GetInvalid() { return {GameZoneName::None, PlayerUniqueId::GetInvalid(), -1}; }

    friend bool operator==(const LaneIdentifier&, const LaneIdentifier&) = default;
};

template <class Id>
    requires std::derived_from<Id, MatchId<Id>>
struct std::hash<Id> {
    size_t operator()(const Id& id) const { return static_cast<size_t>(id.Id); }
};
