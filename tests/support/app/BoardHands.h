#pragma once

#include <memory>

#include "tests/support/app/BoardPlayer.h"

class CardListItem;

// How the moves of a `BoardPlayer` are made with one device.
class BoardHands {
public:
    // A card, or else a lane; neither for a card that needs no aim.
    struct Goal {
        Ref<Card3D> Card = {};
        CcgRpc::BoardLaneTarget Lane = CcgRpc::NONE;
    };

    static std::unique_ptr<BoardHands> OnPointer(TestGame& game, bool isFinger);
    static std::unique_ptr<BoardHands> OnGamepad(TestGame& game);
    virtual ~BoardHands() = default;

    virtual void Mulligan(const std::vector<Ref<Card3D>>& marked) = 0;
    virtual void Use(const Ref<Card3D>& card, const Goal& goal) = 0;
    // The target for a question, or for a creature that waits for one in its lane.
    virtual void Pick(const Goal& goal) = 0;
    virtual void Discard(const Ref<Card3D>& card) = 0;
    virtual void TakeToHand(const Ref<Card3D>& card) = 0;
    virtual void Decline() = 0;
    virtual void UseRing() = 0;
    virtual void EndTurn() = 0;

    // In the windows of choices.
    virtual void PickFromRow(const std::vector<int32_t>& places) = 0;
    virtual void PickCost(int32_t cost) = 0;
    virtual void PickFromList(CardListItem& row) = 0;
    virtual void SayYes(bool isYes) = 0;
};
