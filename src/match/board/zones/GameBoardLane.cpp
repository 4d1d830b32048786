/*
 * Keeps one centred row of creature cards. Adding and removing change the resting places in
 * `_cardPositions`, and EachFrame then draws the cards after them. A card that comes lays the row
 * out closed at once; one that leaves can leave a gap, which CloseGaps shuts once `_closesAt` has
 * passed. KeepGaps has to be called before the removal whose gap it is to hold, since TakeCardAt
 * otherwise lets the gap fall due immediately.
 */
#include "match/board/zones/GameBoardLane.h"

#include <algorithm>

#include "cards/Card3D.h"
#include "engine/GameTime.h"
#include "match/board/BoardState.h"
#include "match/board/effects/MatchFxTracker.h"
#include "ui/PlatformUtils.h"

DESCRIBE(GameBoardLane, MaxItemCount, SlotWidth, LayoutSpeed, LaneSelectionPreview, LaneGlowMeshRenderer);

// The extents are half sizes and may come in negative. The preview gets them doubled, with y and z
// exchanged, and the glow repeats its pattern along x: a half width of 35 shows it twice.
void GameBoardLane::SetPositionAndExtents(const Vector3& position, const Vector3& extents) {
    // A lane of this half width shows the glow's pattern once.
    constexpr float PatternExtent = 17.5f;
    Vector3 half{std::abs(extents.x), std::abs(extents.y), std::abs(extents.z)};
    Transform().SetPosition(position);
    BoundsDefinition()->Definition = {position, half};
    if (LaneSelectionPreview)
        LaneSelectionPreview->Transform().SetLocalScale({2 * half.x, 2 * half.z, 2 * half.y});
    if (Asset<Material> glow = LaneGlowMeshRenderer ? LaneGlowMeshRenderer->OwnMaterial() : nullptr)
        glow->SetTextureScale("_MainTexture", {half.x / PatternExtent, glow->TextureScale("_MainTexture").y});
}

// ---- The row ----

float GameBoardLane::GetStartingXPosition(int cardCount) const {
    return Transform().Position().x - (SlotWidth * static_cast<float>(cardCount - 1) / 2);
}

float GameBoardLane::GetCardPosition(float startPositionX, int cardIndex) const {
    return startPositionX + (static_cast<float>(cardIndex) * SlotWidth);
}

void GameBoardLane::RefreshCardPositions() {
    // On a phone a card that hovers reaches over the numbers of the one opposite, unless that lies higher.
    constexpr float AboveHoveringCards = 1.2f;
    const bool liesAbove =
        PlayerControllerType() == ::PlayerControllerType::Opponent && PlatformUtils::IsMobileLayout();
    // The row is laid out closed below, so a wait that KeepGaps has set ends here too.
    _closesAt.reset();
    int count = GetPositionCount();
    _cardPositions.resize(std::max(_cardPositions.size(), _cards.size()));
    Vector3 lane = Transform().Position() + Vector3(0, liesAbove ? AboveHoveringCards : 0, 0);
    for (int i = 0; i < count; i++)
        _cardPositions[i] = {GetCardPosition(GetStartingXPosition(count), i), lane.y, lane.z};
}

void GameBoardLane::KeepGaps(float seconds) {
    _closesAt = GameTime::ExactNow() + seconds;
}

void GameBoardLane::CloseGaps() {
    if (!_closesAt || GameTime::ExactNow() < *_closesAt)
        return;
    // A card that is carried here needs the row closed.
    const bool isOffered = LaneSelectionPreview && LaneSelectionPreview->IsActiveSelf();
    if (!Board() || !Board()->IsLocalPlayersTurn() || isOffered)
        return RefreshCardPositions();
    if (Board()->Highlights.IsPressNear())
        return;
    // So slowly that a hand on its way to a card still finds it there.
    constexpr float SlotsPerSecond = 0.35f;
    const float step = SlotsPerSecond * SlotWidth * GameTime::Delta();
    const float start = GetStartingXPosition(GetPositionCount());
    bool isClosed = true;
    for (int i = 0; i < GetPositionCount(); i++) {
        // When one card has left a closed row, each of the others lies half a slot off. With slots
        // of 2.5 that is a way of 1.25, which takes about 1.4 seconds at 0.875 a second.
        const float way = GetCardPosition(start, i) - _cardPositions[i].x;
        _cardPositions[i].x += std::clamp(way, -step, step);
        // The way was measured before the move, so a card with no more than one step to go has
        // just arrived.
        isClosed &= std::abs(way) <= step;
    }
    if (isClosed)
        _closesAt.reset();
}

// Reckons with the closed row and not with `_cardPositions`, so a gap that is still open does not
// count. With three slots of 2.5 around 0, x = 1.5 gives 2; x = -5 inside the lane gives 0, and x
// = 5 gives 3, which appends.
int GameBoardLane::FindIndexAtPosition(const Vector3& point) const {
    int count = GetPositionCount();
    for (int i = 0; i < count; i++) {
        if (std::abs(point.x - GetCardPosition(GetStartingXPosition(count), i)) <= SlotWidth / 2)
            return i;
    }
    return ContainsPoint(point) && point.x <= Transform().Position().x ? 0 : count;
}

void GameBoardLane::EachFrame() {
    CloseGaps();
    float step = GameTime::Delta() * LayoutSpeed;
    for (size_t i = 0; i < _cards.size(); i++) {
        Ref<Card3D> card = _cards[i];
        // An effect that has ended gives its card back.
        if (card && card->Animating() && Board())
            Board()->MatchFxTracker->RequestCardAnimationControl(card->NetUid());
        // `Animating` is asked again after the request, so a card that was given back just now
        // already moves in this frame.
        if (!card || card->Animating() || card->InputVisualizing() || card->Attacking)
            continue;
        ClientGameZoneUtils::Approach(card->Transform(), _cardPositions[i], Quaternion::Identity, step);
    }
}

// ---- Coming and going ----

Ref<Card3D> GameBoardLane::AddCard(BoardState& board, const Ptr<ClientCard>& clientCard, int positionIndex) {
    return GetCardCount() < MaxItemCount ? IClientGameZone::AddCard(board, clientCard, positionIndex) : nullptr;
}

Vector3 GameBoardLane::AddCard(const Ref<Card3D>& card, int positionIndex) {
    if (!card)
        return Transform().Position();
    int index = InsertCard(card, positionIndex);
    card->CardUI->SetShadowCastingActive(true);
    RefreshCardPositions();
    return _cardPositions[index];
}

void GameBoardLane::SetAllCards(BoardState& board, const ClientCards& clientCards, Refill) {
    ClearAllCards(board, {});
    for (const Ptr<ClientCard>& clientCard : clientCards)
        AddCard(MakeCard(board, clientCard), -1);
    // Only now are the places final, since each added card shifted the row. A refill puts the
    // cards there without sliding.
    for (size_t i = 0; i < _cards.size(); i++) {
        _cards[i]->Transform().SetPosition(_cardPositions[i]);
        _cards[i]->Transform().SetRotation(Quaternion::Identity);
    }
}

Ref<Card3D> GameBoardLane::TakeCardAt(int positionIndex, Leaving) {
    Ref<Card3D> card = EraseCard(positionIndex);
    // CloseGaps does nothing without a time, so one that is due at once is set here. A wait that
    // already runs is kept.
    if (!_closesAt)
        KeepGaps(0);
    // Until the gap closes, the cards behind this one stay where they are.
    std::rotate(_cardPositions.begin() + positionIndex, _cardPositions.begin() + positionIndex + 1,
                _cardPositions.end());
    CloseGaps();
    return card;
}
