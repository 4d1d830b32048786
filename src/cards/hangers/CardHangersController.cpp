/*
 * Turns a card, or one half of a double card, into a list of boxes and hands it to the panel
 * together with what the boxes should stand beside. In a match it also remembers the card and the
 * half, so that a refresh can build the list again and compare it with what is shown. Initialize
 * has to come before the calls that show or refresh; Hide alone does without a panel.
 */
#include "cards/hangers/CardHangersController.h"

#include "base/Format.h"
#include "cards/Card3D.h"
#include "config/GameManager.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/ui/Rectangle.h"

// The definition of the card, or of the named half of a double card. None for a card that is empty or hidden.
static Ptr<Card> DefinitionOf(const Card3D& card, int32_t componentCardIndex, const char* caller) {
    Ptr<Card> whole = card.ClientCard ? card.ClientCard->BaseCard : nullptr;
    if (!whole) {
        Log::Warning("Cannot show hangers. Card data is null");
        return nullptr;
    }
    // The cast turns a negative index such as -1 into a huge number, so the one comparison with
    // the size sends it to the whole card as well.
    auto index = static_cast<size_t>(componentCardIndex);
    if (!whole->HasSubtype(CardSubtype::Double) || index >= whole->DoubleCardReferences.size())
        return whole;
    int32_t id = whole->DoubleCardReferences[index].resourceId;
    if (Ptr<Card> half = GameManager::Instance().GetCard(id))
        return half;
    Log::Error(
        Format("CardHangersController.{0}() failed to find component card data with resourceId:{1}", caller, id));
    return whole;
}

// An avatar is a portrait without a face.
static Ref<MeshRenderer> FaceOf(const Card3D& card) {
    const Ref<MeshRenderer> face = card.CardUI->CardBaseMeshRenderer;
    return face ? face : card.Object().GetComponentInChildren<MeshRenderer>();
}

void CardHangersController::Initialize(Ref<CardHangers> cardHangers) {
    _cardHangers = cardHangers;
    Hide();
}

void CardHangersController::ShowInMatch(Card3D& card, const CardSurroundings* surroundings, Ref<Rectangle> optRect,
                                        int32_t componentCardIndex) {
    Ptr<Card> definition = DefinitionOf(card, componentCardIndex, "ShowInMatch");
    if (!definition)
        return;
    CardHangers::Hangers hangers = HangerTexts::ForCardInMatch(*card.ClientCard, *definition, surroundings);
    // Beside a rectangle no card is remembered, so RefreshInMatch leaves those boxes alone instead
    // of moving them to the card's mesh.
    _explained = optRect ? nullptr : &card;
    _explainedHalf = componentCardIndex;
    if (optRect)
        return _cardHangers->Show(optRect, hangers, {});
    _cardHangers->Show(FaceOf(card), hangers, {});
}

void CardHangersController::RefreshInMatch(Card3D& card, const CardSurroundings& surroundings) {
    // Hide does not forget the card, so the panel has to be active too.
    if (_explained.Get() != &card || !_cardHangers->Object().IsActive())
        return;
    Ptr<Card> definition = DefinitionOf(card, _explainedHalf, "RefreshInMatch");
    if (!definition)
        return;
    CardHangers::Hangers hangers = HangerTexts::ForCardInMatch(*card.ClientCard, *definition, &surroundings);
    // An equal list leaves the boxes untouched. A changed one replaces visible boxes at once, but
    // boxes still waiting to appear start their wait again.
    if (hangers != _cardHangers->Shown())
        _cardHangers->Show(FaceOf(card), hangers, {.IsInstant = _cardHangers->CoveredArea().has_value()});
}

void CardHangersController::ShowOutsideOfMatch(int32_t cardId, Rectangle& cardRect, CardHangers::Options options) {
    if (Ptr<Card> definition = GameManager::Instance().GetCard(cardId))
        _cardHangers->Show(&cardRect, HangerTexts::ForDefinition(*definition), options);
}

void CardHangersController::ShowOutsideOfMatch(Card3D& card, int32_t componentCardIndex, CardHangers::Options options) {
    if (Ptr<Card> definition = DefinitionOf(card, componentCardIndex, "ShowOutsideOfMatch"))
        _cardHangers->Show(card.CardUI->CardBaseMeshRenderer, HangerTexts::ForDefinition(*definition), options);
}

void CardHangersController::Hide() {
    if (_cardHangers)
        _cardHangers->Hide();
}
