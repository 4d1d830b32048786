/*
 * Keeps a pile of cards at one transform. Adding and taking change the list of cards, and a pass
 * over that list each frame moves the cards at rest to their depth in the pile. The derived zone
 * replaces this gradual move with a direct placement, and switches a card's prophecy state on as
 * it enters and off as it leaves.
 */
#include "match/board/zones/ViewGameZone.h"

#include "cards/Card3D.h"
#include "engine/GameTime.h"

DESCRIBE(ViewGameZone, _cardPosition);
DESCRIBE(ProphecyGameZone) {}

Vector3 ViewGameZone::FindCardPositionAtIndex(int positionIndex) const {
    return FindCardAtPosition(positionIndex) ? _cardPosition->Position() : Vector3::Zero;
}

Vector3 ViewGameZone::AddCard(const Ref<Card3D>& card, int positionIndex) {
    if (card)
        InsertCard(card, positionIndex);
    return _cardPosition->Position();
}

void ViewGameZone::SetAllCards(BoardState& board, const ClientCards& clientCards, Refill) {
    ClearAllCards(board, {});
    for (const Ptr<ClientCard>& clientCard : clientCards)
        AddCard(board, clientCard, -1);
}

Ref<Card3D> ViewGameZone::TakeCardAt(int positionIndex, Leaving) {
    return EraseCard(positionIndex);
}

void ViewGameZone::EachFrame() {
    constexpr float CardThickness = 0.01f;
    for (size_t i = 0; i < _cards.size(); i++) {
        // With three cards the first lies 0.03 below the anchor and the last 0.01, so a card added
        // at the end pushes the others down. An empty slot still counts for the depth of those
        // before it.
        float depth = static_cast<float>(_cards.size() - i) * CardThickness;
        if (_cards[i] && !_cards[i]->Animating())
            MoveToPile(*_cards[i], _cardPosition->Position() - Vector3(0, depth, 0));
    }
}

void ViewGameZone::MoveToPile(Card3D& card, const Vector3& target) {
    constexpr float Speed = 10;
    if (card.Attacking)
        return;
    Vector3 angles = card.Transform().EulerAngles();
    // The anchor gives only the tilt about x; the card keeps its own angles about the other two
    // axes.
    angles.x = _cardPosition->EulerAngles().x;
    ClientGameZoneUtils::Approach(card.Transform(), target, Quaternion::Euler(angles), GameTime::Delta() * Speed);
}

// ---- Prophecies ----

Vector3 ProphecyGameZone::AddCard(const Ref<Card3D>& card, int positionIndex) {
    if (card) {
        card->SetProphecyActive(true);
        card->CardUI->SetShadowCastingActive(true);
    }
    return ViewGameZone::AddCard(card, positionIndex);
}

Ref<Card3D> ProphecyGameZone::TakeCardAt(int positionIndex, Leaving leaving) {
    Ref<Card3D> card = ViewGameZone::TakeCardAt(positionIndex, leaving);
    if (card)
        card->SetProphecyActive(false);
    return card;
}

void ProphecyGameZone::MoveToPile(Card3D& card, const Vector3& target) {
    card.Transform().SetPosition(target);
}
