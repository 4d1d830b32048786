/*
 * Lays out the cards of an opened reward as a fan and turns pointer events on them into calls on
 * one event handler. SetData builds a row of places, hangs the cards into them, then tilts and
 * scales them and gives them buttons. From there the buttons drive everything: resting on a card
 * is reported after a delay, while leaving, selecting and inspecting are passed on at once.
 */
#include "store/rewards/RewardCardGrid.h"

#include "cards/Card3D.h"
#include "collection/cards/CardFactory.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "store/packs/PackOpenCardButton.h"
#include "ui/display/GridLayout3d.h"

DESCRIBE(RewardCardGrid) {}

static constexpr float InitialMouseOverDelay = 0.3f;
static constexpr float NormalMouseOverDelay = 0.3f;

// The first card leans farthest to the left and is the smallest, the last stands upright.
static void PlaceInFan(Transform& card, size_t cardsInFront) {
    // Of three cards the first has two in front: it is turned by -24 degrees and scaled to 0.82 -
    // 0.12 = 0.70. From nine steps on the lower bound holds.
    constexpr float FrontScale = 0.82f, SmallestScale = 0.28f;
    const auto steps = static_cast<float>(cardsInFront);
    card.SetLocalRotation(Quaternion::AngleAxis(-12 * steps, Vector3::Up));
    card.SetLocalPosition(Vector3::Zero);
    card.SetLocalScale(Vector3::One * std::max(FrontScale - 0.06f * steps, SmallestScale));
}

std::string TraitOfBook(RewardContainerType type) {
    // Relies on the books standing side by side in the enum, from StrengthBook to EnduranceBook.
    if (type < RewardContainerType::StrengthBook || type > RewardContainerType::EnduranceBook)
        return {};
    std::string name = ToString(type);
    return name.substr(0, name.rfind("Book"));
}

void RewardCardGrid::SetData(const std::vector<Ref<Card3D>>& cards, RewardContainerType containerType,
                             Ref<IRewardCardGridEventHandler> eventHandler) {
    _eventHandler = eventHandler;
    auto grid = SceneObject::Make("Fan", &Object())->AddComponent<GridLayout3d>();
    grid->SetCenter(Vector3::Zero);
    grid->SetShape(1, int(cards.size()));
    grid->SetSpacing({0.5f, 0.1f, 0.2f});

    for (const Ref<Card3D>& card : cards) {
        SceneObject& place = *SceneObject::Make("Place", &Object());
        grid->AddObject(place);
        card->Object().SetParent(&place, Placement::KeepLocal);
    }
    grid->UpdateUi();

    for (size_t i = 0; i < cards.size(); ++i) {
        Card3D& card = *cards[i];
        PlaceInFan(card.Transform(), cards.size() - 1 - i);
        MakeButton(card);
        // An empty trait means that the container is no book; the cards of books get no reveal
        // effect.
        if (TraitOfBook(containerType).empty())
            CardFactory::Instance()->PlayPackOpenRevealFx(&card, {}, true);
    }
    _cards = cards;
    _startTime = GameTime::Now();
    if (_eventHandler)
        _eventHandler->HandleOnCardGroupClick(containerType, cards);
}

// An effect may have moved a card below its own object, so the cards are not destroyed with this one.
void RewardCardGrid::Destroyed() {
    for (const Ref<Card3D>& card : _cards) {
        if (card)
            SceneObject::Destroy(&card->Object());
    }
}

void RewardCardGrid::MakeButton(Card3D& card) {
    auto button = card.Object().AddComponent<PackOpenCardButton>();
    // Reads the position that PlaceInFan has set, so the card must be placed before its button is
    // made.
    button->SetStartingPosition(card.Transform().LocalPosition());
    button->SetAnimDistance(0.001f);
    button->moveAmount = Vector3::Up * 0.5f;
    button->MoveOnMouseOver = false;
    button->onMouseEnter.Add(this, &RewardCardGrid::HandleOnMouseEnter);
    button->onMouseExit.Add(this, &RewardCardGrid::HandleOnMouseExit);
    button->onSelected.Add(this, [this](Card3D& selected, int index) {
        if (_eventHandler)
            _eventHandler->HandleOnCardSelected(selected, index);
    });
    button->onInspectChangeRequested.Add(this, [this](int index, bool wantInspect) {
        if (_eventHandler)
            _eventHandler->HandleOnCardInspectRequestChanged(index, wantInspect);
    });
}

void RewardCardGrid::HandleOnMouseEnter(Card3D& card, int index) {
    // An entry this early is dropped, not postponed: the pointer has to leave the card and come
    // back to be reported.
    if (GameTime::Now() - _startTime < InitialMouseOverDelay)
        return;
    _hover.Stop();
    _hover = StartRoutine(ReportAfterRest(&card, index));
}

Routine RewardCardGrid::ReportAfterRest(Ref<Card3D> card, int index) {
    co_await WaitSeconds(NormalMouseOverDelay);
    // Both may have gone during the wait.
    if (_eventHandler && card)
        _eventHandler->HandleOnCardEnter(*card, index);
}

void RewardCardGrid::HandleOnMouseExit(Card3D& card) {
    // The exit is reported even if the wait was cut short, so a handler can get an exit without an
    // enter before it.
    _hover.Stop();
    if (_eventHandler)
        _eventHandler->HandleOnCardExit(card);
}
