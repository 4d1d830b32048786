#pragma once

#include "match/board/zones/IClientGameZone.h"

// A player's supports. Each keeps its slot until it leaves; the others do not close up.
class SupportLane : public IClientGameZone {
    DESCRIBED(SupportLane, IClientGameZone)

public:
    static constexpr int MaxSupportLaneSize_ = 4;

    std::array<Ref<::Transform>, MaxSupportLaneSize_> CardPositions;

    SupportLane() { _cards.resize(MaxSupportLaneSize_); }

    void SetPositionAndExtents(const Vector3& position, const Vector3& extents) override;
    // In the order in which they came.
    std::vector<Ref<Card3D>> AllCards() const override { return _nonNullCards; }
    Vector3 FindCardPositionAtIndex(int positionIndex) const override;
    // Refuses: supports come as cards that were played.
    Ref<Card3D> AddCard(BoardState&, const Ptr<ClientCard>&, int) override { return nullptr; }
    Vector3 AddCard(const Ref<Card3D>& card, int positionIndex) override;
    // An entry that is none leaves its slot empty.
    void SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) override;

private:
    void EachFrame() override { UpdateLayoutImmediate(); }
    Ref<Card3D> TakeCardAt(int positionIndex, Leaving leaving) override;
    // As of those that were played.
    CardVisualLayoutType LayoutFor(const ClientCard&) const override { return CardVisualLayoutType::Board; }
    void UpdateLayoutImmediate();

    std::vector<Ref<Card3D>> _nonNullCards;
};
