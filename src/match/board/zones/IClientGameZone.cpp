/*
 * Finds, adds and removes the cards of a zone, and leaves their layout to the derived zones. A
 * client card gets a pooled object in MakeCard and then enters through the zone's own AddCard. A
 * removal passes through the zone's TakeCardAt, and the card goes to the caller or back to the
 * pool. `_cards` and `_cardPositions` share their index but change separately, so a zone that
 * inserts or erases has to bring the places up to date itself.
 */
#include "match/board/zones/IClientGameZone.h"

#include <algorithm>

#include "cards/MatchCardPool.h"
#include "engine/draw/MeshRenderer.h"
#include "match/board/BoardState.h"

DESCRIBE(IClientGameZone, _inspectorGameZoneName);

Ref<BoundsDefinition> IClientGameZone::BoundsDefinition() const {
    return GetComponent<::BoundsDefinition>();
}

bool IClientGameZone::ContainsPoint(const Vector3& point) const {
    auto bounds = BoundsDefinition();
    return bounds && bounds->Definition.Contains(point);
}

// ---- Finding ----

std::vector<Ref<Card3D>> IClientGameZone::AllCards() const {
    std::vector<Ref<Card3D>> cards = _cards;
    std::erase(cards, nullptr);
    return cards;
}

// Empty slots do not count here, but they do in GetPositionCount: a support lane with one card has
// 1 card and 4 positions.
int IClientGameZone::GetCardCount() const {
    return static_cast<int>(std::ssize(_cards) - std::ranges::count(_cards, Ref<Card3D>()));
}

int IClientGameZone::FindIndexForCard(int32_t cardNetUid) const {
    auto found =
        std::ranges::find_if(_cards, [&](const auto& card) { return card && card->NetUid().Id == cardNetUid; });
    return found == _cards.end() ? -1 : static_cast<int>(found - _cards.begin());
}

Ref<Card3D> IClientGameZone::FindCardAtPosition(int positionIndex) const {
    return HasPosition(positionIndex) ? _cards[positionIndex] : nullptr;
}

Ref<Card3D> IClientGameZone::FindCardAtPosition(const CcgRpc::CardPosition& position) const {
    // Only the zone's name is compared, so the caller has to pick the right player's zone.
    bool isHere = position.game_zone_name() == static_cast<int32_t>(_inspectorGameZoneName);
    return isHere ? FindCardAtPosition(position.position_index()) : nullptr;
}

Vector3 IClientGameZone::FindCardPosition(int32_t cardNetUid) const {
    int index = FindIndexForCard(cardNetUid);
    return index < 0 ? Vector3::Zero : FindCardPositionAtIndex(index);
}

Vector3 IClientGameZone::FindCardPositionAtIndex(int positionIndex) const {
    bool isKnown = positionIndex >= 0 && positionIndex < std::ssize(_cardPositions);
    return isKnown ? _cardPositions[positionIndex] : Vector3::Zero;
}

// ---- Adding ----

Ref<Card3D> IClientGameZone::AddCard(BoardState& board, const Ptr<ClientCard>& clientCard, int positionIndex) {
    Ref<Card3D> card = MakeCard(board, clientCard);
    if (card)
        AddCard(card, positionIndex);
    return card;
}

Vector3 IClientGameZone::AddCardAnimating(const Ref<Card3D>& card, int positionIndex) {
    // Set before the card enters, so that a lane's frame update leaves it alone from the start.
    if (card)
        card->SetAnimating(true);
    return AddCard(card, positionIndex);
}

// The new card lies in no zone yet: the caller has to add it, or no zone can give it back to the
// pool.
Ref<Card3D> IClientGameZone::MakeCard(BoardState& board, const Ptr<ClientCard>& clientCard) {
    Ref<Card3D> card = clientCard ? board.MatchCardPool->GetLaneCard(_inspectorGameZoneName) : nullptr;
    if (!card)
        return nullptr;
    clientCard->GameZoneName = _inspectorGameZoneName;
    card->Object().SetActive(true);
    card->SetLayoutStyle(LayoutFor(*clientCard));
    card->SetCardAndRefreshVisuals(clientCard, &board);
    return card;
}

int IClientGameZone::InsertCard(const Ref<Card3D>& card, int positionIndex) {
    int count = static_cast<int>(_cards.size());
    // Only -1 means the end; other indexes are clamped. With three cards, 7 becomes 3 and -2
    // becomes 0.
    int index = positionIndex == -1 ? count : std::clamp(positionIndex, 0, count);
    _cards.insert(_cards.begin() + index, card);
    return index;
}

// ---- Removing ----

Ref<Card3D> IClientGameZone::RemoveAndGetCard(int32_t cardNetUid) {
    int index = FindIndexForCard(cardNetUid);
    return index < 0 ? nullptr : TakeCardAt(index, Leaving::ToCaller);
}

bool IClientGameZone::RemoveAndRecycleCard(BoardState& board, int32_t cardNetUid) {
    return RemoveAndRecycleCardAt(board, FindIndexForCard(cardNetUid));
}

bool IClientGameZone::RemoveAndRecycleCardAt(BoardState& board, int positionIndex) {
    // The index is checked here because TakeCardAt relies on it. An empty slot, or a zone that
    // keeps its card, gives none, and then nothing goes to the pool.
    Ref<Card3D> card = HasPosition(positionIndex) ? TakeCardAt(positionIndex, Leaving::ToPool) : nullptr;
    if (card)
        board.MatchCardPool->ReturnCard(card);
    return card != nullptr;
}

void IClientGameZone::ClearAllCards(BoardState& board, Refill) {
    // Goes from the end, because a row closes up at each removal and a forward walk would skip
    // cards.
    for (int index = static_cast<int>(_cards.size()); index-- > 0;)
        RemoveAndRecycleCardAt(board, index);
}

// Checks nothing, so the index must be valid. The later cards move down by one, which does not
// suit a zone with fixed slots.
Ref<Card3D> IClientGameZone::EraseCard(int positionIndex) {
    Ref<Card3D> card = _cards[positionIndex];
    _cards.erase(_cards.begin() + positionIndex);
    return card;
}

// ---- A held card ----

void IClientGameZone::SetLaneSelectionGlowActive(bool isLit) {
    ClientGameZoneUtils::SharedLaneGlowEnable(LaneGlowMeshRenderer, isLit);
}

// GameBoardLane also reads the active state of this object, to close its gaps while a card is
// offered.
void IClientGameZone::SetViableLaneActive(bool isViable) {
    if (LaneSelectionPreview)
        LaneSelectionPreview->SetActive(isViable);
}

void ClientGameZoneUtils::SharedLaneGlowEnable(const Ref<MeshRenderer>& glow, bool isLit) {
    constexpr Colour Lit{1, 192 / 255.f, 56 / 255.f};
    constexpr Colour Dim{133 / 255.f, 92 / 255.f, 2 / 255.f};
    Asset<Material> material = glow ? glow->OwnMaterial() : nullptr;
    if (!material)
        return;
    material->SetFloat("_alpha", isLit ? 1 : 0.6f);
    material->SetColour("_TintColor", isLit ? Lit : Dim);
}

void ClientGameZoneUtils::Approach(Transform& card, const Vector3& position, const Quaternion& rotation, float step) {
    // With a step of 0.25 a way of 4 shrinks to 3, then to 2.25. The card would come ever nearer
    // without quite arriving, so the last bit is left.
    if (Distance(card.Position(), position) > CloseEnough)
        card.SetPosition(Lerp(card.Position(), position, step));
    Quaternion left = card.Rotation().Inverse() * rotation;
    // The vector of a rotation is as long as the sine of half its angle.
    constexpr float HundredthOfADegree = 0.00009f;
    // Half of 0.01 degrees is about 0.000087 in radians, and its sine is as good as equal. A
    // rotation and its negated form have the same length here, so either counts as arrived.
    if (Vector3(left.x, left.y, left.z).Length() > HundredthOfADegree)
        card.SetRotation(Slerp(card.Rotation(), rotation, step));
}
