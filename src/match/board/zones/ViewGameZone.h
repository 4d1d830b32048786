#pragma once

#include "match/board/zones/IClientGameZone.h"

// A pile of cards that are shown outside the hand and the lanes, the first one lowest.
class ViewGameZone : public IClientGameZone {
    DESCRIBED(ViewGameZone, IClientGameZone)

public:
    using IClientGameZone::AddCard;

    Vector3 FindCardPositionAtIndex(int positionIndex) const override;
    Vector3 AddCard(const Ref<Card3D>& card, int positionIndex) override;
    void SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) override;

protected:
    Ref<Card3D> TakeCardAt(int positionIndex, Leaving leaving) override;

private:
    void EachFrame() override;
    virtual void MoveToPile(Card3D& card, const Vector3& target);

    Ref<::Transform> _cardPosition;
};

// A pile whose cards are marked as prophecies and held in place. In reserve: prophecies wait in a small hand.
class ProphecyGameZone : public ViewGameZone {
    DESCRIBED(ProphecyGameZone, ViewGameZone)

public:
    using ViewGameZone::AddCard;

    Vector3 AddCard(const Ref<Card3D>& card, int positionIndex) override;

private:
    Ref<Card3D> TakeCardAt(int positionIndex, Leaving leaving) override;
    void MoveToPile(Card3D& card, const Vector3& target) override;
};
