#pragma once

#include <optional>

#include "match/board/zones/IClientGameZone.h"

// One player's half of a creature lane: a centred row of cards that opens for a new one and closes behind one that
// left.
class GameBoardLane : public IClientGameZone {
    DESCRIBED(GameBoardLane, IClientGameZone)

public:
    int MaxItemCount = 8;
    float SlotWidth = 2.5f;
    float LayoutSpeed = 10;

    // The x of the first slot in a row of so many cards, and of the slots after it.
    float GetStartingXPosition(int cardCount) const;
    float GetCardPosition(float startPositionX, int cardIndex) const;

    void SetPositionAndExtents(const Vector3& position, const Vector3& extents) override;
    int FindIndexAtPosition(const Vector3& point) const override;
    Ref<Card3D> AddCard(BoardState& board, const Ptr<ClientCard>& clientCard, int positionIndex) override;
    // Takes the card even when the lane is full.
    Vector3 AddCard(const Ref<Card3D>& card, int positionIndex) override;
    void SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) override;
    // For so long the row stays as it is when a card leaves, unless another one comes.
    void KeepGaps(float seconds);

private:
    void EachFrame() override;
    Ref<Card3D> TakeCardAt(int positionIndex, Leaving leaving) override;
    CardVisualLayoutType LayoutFor(const ClientCard&) const override { return CardVisualLayoutType::Board; }
    void RefreshCardPositions();
    void CloseGaps();

    // None while the row has no gap to keep.
    std::optional<double> _closesAt;
};
