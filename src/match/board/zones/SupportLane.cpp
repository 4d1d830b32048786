/*
 * Holds supports in fixed slots and sets them on their marks each frame, without sliding. `_cards`
 * has an entry for each slot, empty or not, while `_nonNullCards` lists the cards in the order of
 * their arrival, so a card that comes or goes has to change both.
 */
#include "match/board/zones/SupportLane.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "ui/PlatformUtils.h"

DESCRIBE(SupportLane, CardPositions, LaneSelectionPreview, LaneGlowMeshRenderer);

static constexpr float MobileScale = 1.5f;

void SupportLane::SetPositionAndExtents(const Vector3& position, const Vector3& extents) {
    Transform().SetPosition(position);
    BoundsDefinition()->Definition = {position, extents};
}

Vector3 SupportLane::FindCardPositionAtIndex(int positionIndex) const {
    // An index past the last slot gets the place of the last one.
    return positionIndex < 0 ? Vector3::Zero
                             : CardPositions[std::min(positionIndex, MaxSupportLaneSize_ - 1)]->Position();
}

Vector3 SupportLane::AddCard(const Ref<Card3D>& card, int positionIndex) {
    if (!card)
        return Transform().Position();
    card->CardUI->SetShadowCastingActive(true);
    if (!HasPosition(positionIndex)) {
        // The lane does not hold such a card, yet the caller is given a place: slot 0 for -1, the
        // last slot for 9.
        Log::Error(Format("Invalid position {0} for support card", positionIndex));
    } else if (_cards[positionIndex] != card) {
        // The old card goes first, which also strikes it from `_nonNullCards`.
        if (Board())
            RemoveAndRecycleCardAt(*Board(), positionIndex);
        _cards[positionIndex] = card;
        _nonNullCards.push_back(card);
    }
    return FindCardPositionAtIndex(std::max(positionIndex, 0));
}

void SupportLane::SetAllCards(BoardState& board, const ClientCards& clientCards, Refill) {
    ClearAllCards(board, {});
    for (int slot = 0; slot < MaxSupportLaneSize_ && slot < std::ssize(clientCards); slot++)
        AddCard(MakeCard(board, clientCards[slot]), slot);
    UpdateLayoutImmediate();
}

Ref<Card3D> SupportLane::TakeCardAt(int positionIndex, Leaving) {
    // The slot is emptied and not erased: UpdateLayoutImmediate counts on the full length of
    // `_cards`.
    Ref<Card3D> card = std::exchange(_cards[positionIndex], nullptr);
    std::erase(_nonNullCards, card);
    return card;
}

void SupportLane::UpdateLayoutImmediate() {
    for (int slot = 0; slot < MaxSupportLaneSize_; slot++) {
        // A card that is being animated keeps its own place and scale until that ends.
        if (!_cards[slot] || _cards[slot]->Animating())
            continue;
        _cards[slot]->Transform().SetPosition(CardPositions[slot]->Position());
        if (PlatformUtils::IsMobileLayout())
            _cards[slot]->Transform().SetLocalScale(Vector3::One * MobileScale);
    }
}
