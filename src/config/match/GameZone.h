#pragma once

#include "config/match/CardLane.h"

// What happens to a card that finds the zone full.
ENUM(GameZoneLimitType, int32_t, Discard, Reject, Replace);

ENUM(CardAdjacencyType, int32_t, None, Left, Right);

// A set of zone types. As JSON, a list of their names.
struct GameZoneTypeMask {
    DESCRIBED(GameZoneTypeMask)

    GameZoneType Bits = GameZoneType();
};

// One kind of zone of one player.
struct GameZoneId {
    PlayerUniqueId OwnerUniqueId;
    ::GameZoneType GameZoneType = ::GameZoneType();

    friend bool operator==(const GameZoneId&, const GameZoneId&) = default;
};

// A player's deck, hand, board and so on: one or more lanes of cards.
//
// Out of range, a lane index gives the invalid card, false or no position.
struct GameZone : Record {
    DESCRIBED(GameZone, Record)
    // Each shows more than the one before.
    NESTED_ENUM(VisibilityRule, int32_t, Hidden, Private, Public);

    struct Position {
        int32_t LaneIndex = -1;
        int32_t CardIndex = -1;

        friend bool operator==(const Position&, const Position&) = default;
    };

    GameZoneName Name = GameZoneName::None;
    VisibilityRule Visibility = VisibilityRule::Hidden;
    GameZoneType ZoneType = GameZoneType();
    GameZoneLimitType ZoneLimitType = GameZoneLimitType::Discard;
    std::vector<Ptr<ICardLane>> LaneList;

    // Takes empty lanes like those of `definition` in addition to its own.
    void InitializeFromDefinition(const GameZone& definition);

    CardInstanceId GetCard(Position position) const;
    CardInstanceId GetCard(int32_t laneIndex, CardInsertionType relativePosition,
                           RandomIntegerGenerator& generator) const;
    // Lane by lane, as they stand now.
    std::vector<CardInstanceId> GetCards() const;
    // In the first lane of that type.
    int32_t FindCardCountInLane(CardLaneType laneType) const;
    int32_t FindCardCount() const;
    // A zone without lanes is full.
    bool IsFull() const;
    bool IsFull(int32_t laneIndex) const;
    bool IsCardInZone(CardInstanceId id) const { return FindCardPosition(id) != Position(); }
    Position FindCardPosition(CardInstanceId id) const;
    // On which side of `anchorId` the other card stands, if it is in the same lane and near enough.
    CardAdjacencyType FindCardAdjacency(CardInstanceId anchorId, CardInstanceId searchId,
                                        int32_t distanceThreshold) const;
    Position FindInsertionPosition(int32_t laneIndex, CardInsertionType insertionType,
                                   RandomIntegerGenerator& generator) const;
    bool IsPositionFree(Position position) const;

    void Shuffle(RandomIntegerGenerator& generator);
    bool InsertCard(CardInstanceId id, Position position);
    bool RemoveCard(CardInstanceId id);
    bool RepositionCard(CardInstanceId id, Position position);

    static bool IsTypeInMask(GameZoneType type, GameZoneTypeMask mask);
    static bool DidVisibilityIncrease(VisibilityRule oldRule, VisibilityRule newRule) { return newRule > oldRule; }

private:
    ICardLane* FindLane(int32_t laneIndex) const;
};

// Matches send these two kinds apart.
struct StaticGameZone final : GameZone {
    DESCRIBED(StaticGameZone, GameZone)
};

struct DynamicGameZone final : GameZone {
    DESCRIBED(DynamicGameZone, GameZone)
};
