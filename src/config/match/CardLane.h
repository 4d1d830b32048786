#pragma once

#include "base/Fields.h"
#include "config/match/CardLaneType.h"
#include "config/match/MatchIds.h"
#include "config/match/RandomIntegerGenerator.h"

// Where a card goes into a lane, or comes from.
ENUM(CardInsertionType, int32_t, Bottom, Top, Random, RandomTop5);

// An ordered container of cards. Content describes empty ones; those of a match are made from them.
//
// Out of range, an index gives the invalid card, false or -1.
struct ICardLane : Record {
    DESCRIBED(ICardLane, Record)

    CardLaneType LaneType = CardLaneType::None;
    // A second rule set on the same lane.
    CardLaneType ExtraLaneType = CardLaneType::None;

    CardLaneType GetCardLaneType() const { return LaneType; }
    CardLaneType GetExtraCardLaneType() const { return ExtraLaneType; }
    void SetCardLaneType(CardLaneType laneType) { LaneType = laneType; }
    void SetExtraCardLaneType(CardLaneType laneType) { ExtraLaneType = laneType; }

    // -1 for no limit.
    virtual int32_t GetCapacity() const = 0;
    // One past the last index that may hold a card.
    virtual int32_t GetCurrentLength() const = 0;
    virtual CardInstanceId GetCard(int32_t cardIndex) const = 0;
    // In order, without holes.
    virtual std::vector<CardInstanceId> GetCards() const = 0;
    virtual int32_t FindCardCount() const = 0;
    virtual bool IsLaneFull() const = 0;
    virtual int32_t FindCardIndex(CardInstanceId id) const = 0;
    virtual bool IsSlotFree(int32_t index) const = 0;
    virtual int32_t FindEmptySlot(CardInsertionType insertionType, RandomIntegerGenerator& generator) const = 0;

    // Becomes an empty lane like `definition`, but takes nothing over from a lane of another kind.
    virtual void InitializeFromDefinition(const ICardLane* definition) = 0;
    virtual void Shuffle(RandomIntegerGenerator& generator) = 0;
    virtual bool InsertCard(CardInstanceId id, int32_t index) = 0;
    virtual bool RemoveCard(CardInstanceId id) = 0;
    virtual bool RepositionCard(CardInstanceId id, int32_t index) = 0;
};

// Cards without holes, the top one first.
struct ListCardLane : ICardLane {
    DESCRIBED(ListCardLane, ICardLane)

    std::vector<CardInstanceId> CardList;

    int32_t GetCurrentLength() const override { return FindCardCount(); }
    CardInstanceId GetCard(int32_t cardIndex) const override;
    std::vector<CardInstanceId> GetCards() const override { return CardList; }
    int32_t FindCardCount() const override { return static_cast<int32_t>(CardList.size()); }
    int32_t FindCardIndex(CardInstanceId id) const override;
    bool IsSlotFree(int32_t index) const override;
    int32_t FindEmptySlot(CardInsertionType insertionType, RandomIntegerGenerator& generator) const override;

    void Shuffle(RandomIntegerGenerator& generator) override;
    bool InsertCard(CardInstanceId id, int32_t index) override;
    bool RemoveCard(CardInstanceId id) override;
    bool RepositionCard(CardInstanceId id, int32_t index) override;
};

struct InfiniteCardLane final : ListCardLane {
    DESCRIBED(InfiniteCardLane, ListCardLane)

    int32_t GetCapacity() const override { return -1; }
    bool IsLaneFull() const override { return false; }
    void InitializeFromDefinition(const ICardLane* definition) override;
};

struct SizedCardLane final : ListCardLane {
    DESCRIBED(SizedCardLane, ListCardLane)

    int32_t Capacity = 0;

    int32_t GetCapacity() const override { return Capacity; }
    bool IsLaneFull() const override { return FindCardCount() >= Capacity; }
    void InitializeFromDefinition(const ICardLane* definition) override;
};

// Cards keep their slots; one that leaves leaves a hole.
struct SlottedCardLane final : ICardLane {
    DESCRIBED(SlottedCardLane, ICardLane)

    int32_t Length = 0;
    std::vector<CardInstanceId> CardSlots;

    int32_t GetCapacity() const override { return Length; }
    int32_t GetCurrentLength() const override { return static_cast<int32_t>(CardSlots.size()); }
    CardInstanceId GetCard(int32_t cardIndex) const override;
    std::vector<CardInstanceId> GetCards() const override;
    int32_t FindCardCount() const override;
    bool IsLaneFull() const override { return FindCardCount() >= Length; }
    int32_t FindCardIndex(CardInstanceId id) const override;
    bool IsSlotFree(int32_t index) const override;
    int32_t FindEmptySlot(CardInsertionType insertionType, RandomIntegerGenerator& generator) const override;

    void InitializeFromDefinition(const ICardLane* definition) override;
    void Shuffle(RandomIntegerGenerator&) override {}
    bool InsertCard(CardInstanceId id, int32_t index) override;
    bool RemoveCard(CardInstanceId id) override;
    bool RepositionCard(CardInstanceId id, int32_t index) override;
};
