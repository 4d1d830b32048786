/*
 * Keeps a row of cards laid out, previewed and dragged. RefreshHandLayout works out the targets,
 * stores them in _cardPositions, matched to _cards by index, and puts the spare ones into
 * _freePlaces; EachFrame then moves the cards that nothing else controls towards them. A drag runs
 * from SetDragCard either to ClearDragCard, which gives the card back, or to DetachDragCard, after
 * which the card stays in _cards until TakeCardAt removes it or it returns to the row. Whatever
 * changes _cards has to keep _cardPositions in step, or cards would slide to each other's places.
 */
#include "match/board/zones/CardHandController.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "cards/CardMomentum.h"
#include "engine/GameTime.h"
#include "engine/draw/MeshRenderer.h"
#include "match/board/BoardState.h"
#include "match/board/effects/MatchFxTracker.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"
#include "ui/neighbours/Tutorial.h"

DESCRIBE(CardHandController) {
    FIELDS(LayoutAnimSpeed, DisplayStyles, _state, _expandedColumnCount, _detachScaleSpeed, _detachScaleInc);
    FIELD_AS("_zoneSelectionHighlight", LaneSelectionPreview);
    FIELD_AS("_zoneSelectionMeshRenderer", LaneGlowMeshRenderer);
}

namespace {

constexpr CardDragSettings Held{.UseShadows = false};
constexpr CardDragSettings HeldStill{.UseAnimator = false, .UseShadows = false};
constexpr CardDragSettings Dragged{.UseMomentum = true, .UseShadows = false};
constexpr int64_t DetachedMilliseconds = 1500;
constexpr float Sinking = 2.6f;

Vector3 StepTowards(const Vector3& from, const Vector3& to, float step) {
    // A Lerp from the current place covers only a share of what is left and would creep on without
    // arriving, so the last bit is a jump, after which the positions compare equal.
    return Distance(from, to) > ClientGameZoneUtils::CloseEnough ? Lerp(from, to, step) : to;
}

// Moves the root of a lifted card to its picture, because everybody else expects both in one place.
void EndLift(Card3D& card) {
    Transform& holder = card.VisualsHolder->Transform();
    // The root takes the picture's world position before the offset is cleared; the other way
    // round the card would jump back by its lift.
    card.Transform().SetPosition(holder.Position());
    holder.SetLocalPosition(Vector3::Zero);
}

}  // namespace

void CardHandController::Created() {
    if (PlatformUtils::IsMobileLayout())
        _previewOffset = _opponentPreviewOffset = {0, 3, 13};
}

bool CardHandController::BelongsToOpponent() const {
    return PlayerControllerType() == PlayerControllerType::Opponent;
}

// ---- Coming and going ----

CardVisualLayoutType CardHandController::LayoutFor(const ClientCard& clientCard) const {
    return BelongsToOpponent() && !clientCard.IsRevealed ? CardVisualLayoutType::BackShowing
                                                         : CardVisualLayoutType::Default;
}

Vector3 CardHandController::AddCard(const Ref<Card3D>& card, int positionIndex) {
    if (!card)
        return Transform().Position();
    Admit(*card);
    // A card without a place of its own comes first; in lanes it comes last.
    int index = InsertCard(card, std::max(positionIndex, 0));
    const bool isOwnTurn = Board() && Board()->IsLocalPlayersTurn();
    if (isOwnTurn)
        _awaitedCount = std::max(_awaitedCount - 1, 0);
    // On the player's own turn the card takes the first free place and the others stay where they
    // are. Inserting that place at the card's index moves the later entries along with their
    // cards.
    if (isOwnTurn && CountPlacesToCome() > 0) {
        _cardPositions.insert(_cardPositions.begin() + index, _freePlaces.front());
        _freePlaces.erase(_freePlaces.begin());
    } else {
        RefreshHandLayout(Way::Slide);
    }
    return FindCardPositionAtIndex(index);
}

void CardHandController::Admit(Card3D& card) {
    if (GameZoneName() == GameZoneName::Prophecy)
        card.SetProphecyActive(true);
    card.UpdateCardDragSettings(Held);
}

void CardHandController::AddCardMulligan(const Ref<Card3D>& card, int positionIndex) {
    if (!card)
        return;
    // The card is listed first, so that the layout gives it a place but leaves the card itself
    // alone.
    _mulliganCards.push_back(card);
    InsertCard(card, std::max(positionIndex, 0));
    RefreshHandLayout(Way::Slide);
}

bool CardHandController::IsMulliganCard(const Ref<Card3D>& card) const {
    return Lists::Contains(_mulliganCards, card);
}

void CardHandController::SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) {
    // In the mulligan a hand of equal size counts as up to date. Otherwise the held cards stay,
    // because ClearAllCards then does nothing, and only unknown ones are added: with 3 held and
    // the same 3 sent along with a fourth, one is made.
    if (refill.IsDuringMulligan && _cards.size() == clientCards.size())
        return;
    ClearAllCards(board, refill);
    for (const Ptr<ClientCard>& clientCard : clientCards) {
        if (refill.IsDuringMulligan && clientCard && ContainsCard(clientCard->NetUid.Id))
            continue;
        if (Ref<Card3D> card = MakeCard(board, clientCard)) {
            Admit(*card);
            card->RefreshStatusVisuals();
            _cards.push_back(card);
        }
    }
    RefreshHandLayout(Way::Jump);
}

void CardHandController::ClearAllCards(BoardState& board, Refill refill) {
    if (refill.IsDuringMulligan)
        return;
    IClientGameZone::ClearAllCards(board, refill);
    _cardPositions.clear();
    _aimedCard = nullptr;
    _detachedCards.clear();
    _mulliganCards.clear();
    _freePlaces.clear();
}

// Removes a card and settles what referred to it; the index is used unchecked. When the local
// player has played the card, the others keep their places: taking index 1 from places a, b, c
// leaves a, c, b, so the remaining two cards still read a and c. Otherwise the row is laid out
// anew.
Ref<Card3D> CardHandController::TakeCardAt(int positionIndex, Leaving leaving) {
    // Both answers are read before the card is erased and the fields they rest on are cleared.
    const bool wasAimed = _cards[positionIndex] && _cards[positionIndex] == _aimedCard;
    const bool wasPlayed = (wasAimed || IsLeaving(_cards[positionIndex])) && Board()->IsLocalPlayersTurn();
    // An aimed card held a place of its own, which is now free for a drawn card. A detached one
    // gave its place up in the layout already.
    if (wasPlayed && wasAimed)
        _freePlaces.insert(_freePlaces.begin(), _cardPositions[positionIndex]);
    Ref<Card3D> card = EraseCard(positionIndex);
    if (card) {
        // Cleared without SetLeavingCard, which could lay out the hand and move the cards too
        // early.
        if (card == _leavingCard)
            _leavingCard = nullptr;
        if (wasAimed)
            _aimedCard = nullptr;
        if (card == _lastPreviewCard)
            ClearPreview();
        if (card == _dragCard)
            ClearDragCard();
        // A detached card may have been hidden by its timer, and has to be visible in its next
        // zone.
        if (std::erase_if(_detachedCards, [&](const DetachedCard& detached) { return detached.Card == card; }) > 0)
            card->Object().SetActive(true);
        std::erase(_mulliganCards, card);
        card->SetIsInRow(false);
        if (GameZoneName() == GameZoneName::Prophecy)
            card->SetProphecyActive(false);
        EndLift(*card);
        card->UpdateCardDragSettings({.UseShadows = leaving == Leaving::ToPool});
    }
    // The player may reach for another one, so none of them moves.
    if (wasPlayed)
        std::rotate(_cardPositions.begin() + positionIndex, _cardPositions.begin() + positionIndex + 1,
                    _cardPositions.end());
    else
        RefreshHandLayout(leaving == Leaving::ToPool ? Way::Jump : Way::Slide);
    return card;
}

// ---- Where the cards belong ----

const CardHandDisplayStyle* CardHandController::FindStyle() const {
    return Lists::Find(DisplayStyles, _state, &CardHandDisplayStyle::State);
}

const CardHandDisplayStyle* CardHandController::RequireStyle() const {
    const CardHandDisplayStyle* style = FindStyle();
    if (!style)
        Log::Error(Format("No display style defined for state {0}", ToString(_state)));
    return style;
}

// Follows the camera's line of sight through the point to the height of the hand, so that a point
// counts where it is seen. With the eye at height 10, the point at 0 and the hand at 2, the factor
// is (2 - 10) / (0 - 10) = 0.8.
bool CardHandController::ContainsPoint(const Vector3& point) const {
    if (!Board() || !Board()->InputCamera)
        return IClientGameZone::ContainsPoint(point);
    const Vector3 eye = Board()->InputCamera->Transform().Position();
    const Vector3 sight = point - eye;
    return IClientGameZone::ContainsPoint(eye + sight * ((Transform().Position().y - eye.y) / sight.y));
}

void CardHandController::AwaitCards(int count) {
    // A card that was played with an aim still holds its place, and leaves it to one of them.
    _awaitedCount = std::max(count - (_aimedCard ? 1 : 0), 0);
    if (!Board()->IsLocalPlayersTurn() || _awaitedCount > CountPlacesToCome())
        RefreshHandLayout(Way::Slide);
}

// Shares out the row between the cards that stay, those that leave and those still to come. With 5
// positions, one card detached, one carried and 2 awaited, 3 stay and max(2, 2 - 1) + 1 = 3 places
// are free, so the row gets 6 places if MaxHandSize_ allows, but not fewer than its 5 positions.
void CardHandController::RefreshHandLayout(Way way) {
    if (_cards.empty() && _awaitedCount == 0)
        return _freePlaces.clear();
    // IsLeaving is asked first, as it turns away null, which IsRaised would dereference.
    auto makesRoom = [this](const Ref<Card3D>& card) { return IsLeaving(card) && !IsRaised(card); };
    const int leaving = static_cast<int>(std::ranges::count_if(_cards, makesRoom));
    const int staying = GetPositionCount() - leaving;
    const int carried = IsCarriedAway() ? 1 : 0;
    const int free = std::max(_awaitedCount, leaving - carried) + carried;
    const int count = std::max(GetPositionCount(), std::min(staying + free, HandLayout::MaxHandSize_));
    // The list only grows here, and does so before the style check, so that later indexing finds
    // an entry even in a state without a style.
    _cardPositions.resize(std::max<size_t>(_cardPositions.size(), count));
    const CardHandDisplayStyle* style = RequireStyle();
    if (!style)
        return;

    HandLayout layout = HandLayout::Compute(*style, FindRoom(), count);
    size_t place = 0;
    // A leaving card reads the next place without using it up: for A, a leaving B, and C the
    // targets are 0, 1 and 1, so C closes the gap.
    for (size_t i = 0; i < _cards.size(); i++)
        _cardPositions[i] = layout.Targets[makesRoom(_cards[i]) ? place : place++];
    // What lies past the staying cards is free for AddCard to hand out.
    _freePlaces.assign(layout.Targets.begin() + staying, layout.Targets.end());
    bool snaps = way == Way::Jump || _state == CardHandDisplayState::Minimized || _state == CardHandDisplayState::Grid;
    for (size_t i = 0; i < _cards.size(); i++) {
        const Ref<Card3D>& card = _cards[i];
        if (!card || card->Animating() || card->InputVisualizing() || card == _dragCard || IsMulliganCard(card))
            continue;
        if (snaps) {
            card->Transform().SetPosition(_cardPositions[i]);
            TurnCard(*card, *style);
        }
        card->Transform().SetLocalScale(layout.CardScale);
        // The enlarged copy stands in for the card that is pointed at, which must stay hidden when others come and go.
        card->ToggleAllVisuals(card != _lastPreviewCard || _useHalfPreview);
    }
    if (_state == CardHandDisplayState::Scaling)
        FitHighlight(layout);
}

void CardHandController::SetCardPosition(int32_t cardNetUid, const Vector3& position) {
    const int index = FindIndexForCard(cardNetUid);
    if (index >= 0 && index < std::ssize(_cardPositions))
        _cardPositions[index] = position;
}

HandLayout::Room CardHandController::FindRoom() const {
    constexpr float Endless = 1e6f;
    const auto& [left, right] = DeckDisplayBounds;
    return {.Origin = Transform().Position(),
            .CardSize = {Card3D::Width, 0, Card3D::Height},
            .Left = left ? left->Position().x : -Endless,
            .Right = right ? right->Position().x : Endless,
            .GridColumns = _expandedColumnCount};
}

// The highlight is a mesh of width 1.
void CardHandController::FitHighlight(const HandLayout& layout) {
    constexpr float Overhang = 1.2f;
    if (!LaneGlowMeshRenderer)
        return;
    ::Transform& highlight = LaneGlowMeshRenderer->Transform();
    Vector3 scale = highlight.LocalScale();
    Vector3 position = highlight.Position();
    highlight.SetLocalScale({layout.Width * Overhang, scale.y, scale.z});
    highlight.SetPosition({layout.CentreX, position.y, position.z});
}

// ---- Each frame ----

// Screens of some shapes leave more room for the row than others, and a window may change its shape.
void CardHandController::FollowPlace() {
    if (!Place)
        return;
    // Extents are half sizes, so bounds at -6 and 8 give 7. Both bounds have to be set wherever
    // Place is.
    const float halfWidth =
        (DeckDisplayBounds.rightBound->Position().x - DeckDisplayBounds.leftBound->Position().x) / 2;
    Bounds& area = BoundsDefinition()->Definition;
    if (Place->Position() == Transform().Position() && area.Extents.x == halfWidth)
        return;
    Transform().SetPosition(Place->Position());
    area.Centre = Place->Position();
    area.Extents.x = halfWidth;
    RefreshHandLayout(Way::Slide);
}

void CardHandController::EachFrame() {
    // The place and the timers come first and need no style; both may lay out the hand, and the
    // cards then move to the new targets in this same frame.
    FollowPlace();
    RunDetachTimers();
    const CardHandDisplayStyle* style = FindStyle();
    if (!style)
        return;

    bool isBusy = false;
    for (size_t i = 0; i < _cards.size(); i++) {
        Ref<Card3D> card = _cards[i];
        bool isSingle = card && card->ClientCard && !card->ClientCard->HasCardSubtype(CardSubtype::Double);
        // An effect that has ended gives its card back.
        if (isSingle && card->Animating() && Board())
            Board()->MatchFxTracker->RequestCardAnimationControl(card->NetUid());
        const bool isOut = IsOutOfLayout(card);
        isBusy |= isOut;
        if (!isOut)
            MoveCard(card, _cardPositions[i], *style);
        if (!card)
            continue;
        const bool isInRow = !isOut && GameZoneName() == GameZoneName::Hand && !BelongsToOpponent();
        card->SetIsInRow(isInRow);
        if (isInRow)
            card->SetCoveredPart(PartBelowNext(i, *style));
    }
    // The exchange stands first, so that the state is stored in each frame, whatever the other
    // conditions say.
    if (std::exchange(_previouslyDragging, isBusy) && !isBusy && !BelongsToOpponent())
        AudioPlaybackManager::PlayGenericEvent("card_returntodeck_1");
}

// Returns the covered share of a card's width, from the nearest place to its right. With a width
// of 2 and the next place 0.5 away, 0.5 is seen and 0.75 covered; with none to the right the
// result is 0. The targets are compared, not the moving cards, so the result holds still during a
// slide. The card must not be null.
float CardHandController::PartBelowNext(size_t index, const CardHandDisplayStyle& style) const {
    // A lifted card lies over the next one.
    const Ref<Card3D>& card = _cards[index];
    const bool isLifted = card->UseHalfHandPreview || (_useHalfPreview && card == _lastPreviewCard);
    if (isLifted)
        return 0;
    const float width = Card3D::Width * style.CardScale.x;
    float seen = width;
    for (size_t i = 0; i < _cards.size(); i++) {
        const float distance = _cardPositions[i].x - _cardPositions[index].x;
        if (distance > 0)
            seen = std::min(seen, distance);
    }
    return 1 - seen / width;
}

// A revealed card of the opponent that both players point at.
bool CardHandController::IsOpponentPreview(const Ref<Card3D>& card) const {
    return _inspectionCard && card == _lastPreviewCard && card->IsRevealed() && card->InputVisualizing() &&
           BelongsToOpponent();
}

// Where detached cards return to the hand, none counts as leaving, so each keeps its place in the
// row.
bool CardHandController::IsLeaving(const Ref<Card3D>& card) const {
    if (!card || GameZoneName() != GameZoneName::Hand || DoDetachedCardsReturn())
        return false;
    return card == _leavingCard || Lists::Contains(_detachedCards, card, &DetachedCard::Card);
}

bool CardHandController::IsCarriedAway() const {
    // With nothing dragged and nothing leaving both are null and compare equal; IsLeaving then
    // answers false.
    return _dragCard == _leavingCard && IsLeaving(_dragCard);
}

// A carried card may draw one, too, and keeps its place for that.
int CardHandController::CountPlacesToCome() const {
    return static_cast<int>(std::ssize(_freePlaces)) - (IsCarriedAway() ? 1 : 0);
}

// A card that is aimed would cover the next one if that came closer.
bool CardHandController::IsRaised(const Ref<Card3D>& card) const {
    return card->UseHalfHandPreview || card == _aimedCard;
}

// Tells whether EachFrame has to leave a card alone. The null test comes first to guard the rest.
// An opponent's previewed card stays in the layout, because MoveCard places its enlarged copy.
bool CardHandController::IsOutOfLayout(const Ref<Card3D>& card) const {
    return !card || card->Animating() || (card->InputVisualizing() && !IsOpponentPreview(card)) || card == _dragCard ||
           Lists::Contains(_detachedCards, card, &DetachedCard::Card) || IsMulliganCard(card);
}

// Moves the root towards its place in the row and, apart from it, the picture by its lift, so that
// a raised card keeps its place below.
void CardHandController::MoveCard(const Ref<Card3D>& card, const Vector3& target, const CardHandDisplayStyle& style) {
    ::Transform& root = card->Transform();
    ::Transform& holder = card->VisualsHolder->Transform();
    root.SetLocalScale(style.CardScale);

    bool isPreviewed = card == _lastPreviewCard && _inspectionCard && style.allowInspection;
    Vector3 lift = LiftOf(*card, isPreviewed);
    if (isPreviewed) {
        _inspectionCard->Object().SetActive(!_useHalfPreview);
        card->ToggleAllVisuals(_useHalfPreview);
        if (IsOpponentPreview(card))
            return PlaceInspectionCard(root.Position() + Vector3(lift.x, lift.y, -lift.z));
        PlaceInspectionCard(holder.Position() + Vector3(0, 0, Card3D::Width * (1 - style.CardScale.z)));
    }

    const float step = GameTime::Delta() * LayoutAnimSpeed;
    if (holder.LocalPosition() != lift) {
        holder.SetLocalPosition(StepTowards(holder.LocalPosition(), lift, step));
        holder.SetLocalEulerAngles({0, 0, -180});
    }
    root.SetPosition(StepTowards(root.Position(), target - Vector3(0, 0, MakesWayForQuestion() ? Sinking : 0), step));
    TurnCard(*card, style);
}

// Only z differs between whole and half. On a phone the player's whole lift is 0, 3, 13 and the
// half is 0, 3, 2.4, where plain halving would give 6.5.
Vector3 CardHandController::LiftOf(const Card3D& card, bool isPreviewed) const {
    const Vector3& whole = BelongsToOpponent() ? _opponentPreviewOffset : _previewOffset;
    // A phone's preview rises high above the finger. Half of that would still cover the creatures to aim at.
    constexpr float BelowTheLanes = 2.4f;
    const bool isOnPhone = PlatformUtils::IsMobileLayout() && !BelongsToOpponent();
    const Vector3 half{whole.x, whole.y, isOnPhone ? BelowTheLanes : whole.z / 2};
    if (isPreviewed)
        return _useHalfPreview ? half : whole;
    return card.UseHalfHandPreview ? half : Vector3::Zero;
}

// On phones the player's hand sinks for any question over it. Elsewhere one card that glows as
// targetable is enough to keep the whole row up.
bool CardHandController::MakesWayForQuestion() const {
    if (BelongsToOpponent() || GameZoneName() != GameZoneName::Hand || !Board() || !Board()->IsQuestionOverHand)
        return false;
    if (PlatformUtils::IsMobileLayout())
        return true;
    return std::ranges::none_of(_cards, [](const Ref<Card3D>& card) {
        return card && (card->CardUI->IsGlowOn(CardVisualGlowType::BasicTargetable) ||
                        card->CardUI->IsGlowOn(CardVisualGlowType::LegendaryTargetable));
    });
}

// The opponent's cards lie face down; revealed ones face up, with their tops towards the middle of the board.
void CardHandController::TurnCard(Card3D& card, const CardHandDisplayStyle& style) const {
    if (GameZoneName() == GameZoneName::Betray)
        return;
    // Half turns about x and z together equal one about y, so with style angles of 0 a revealed
    // card lies face up but turned round, while the roll alone shows the back.
    float pitch = style.CardRotationX + (BelongsToOpponent() && card.IsRevealed() ? 180.f : 0.f);
    float roll = style.CardRotationZ + (BelongsToOpponent() ? 180.f : 0.f);
    card.Transform().SetRotation(Quaternion::Euler({pitch, 0, roll}));
}

// ---- The preview ----

void CardHandController::PreviewCard(int32_t cardNetUid, const Ref<Card3D>& inspectionCard) {
    const CardHandDisplayStyle* style = _cards.empty() ? nullptr : RequireStyle();
    if (!style)
        return;
    Ref<Card3D> card = FindCard(cardNetUid);
    if (!card)
        return Log::Error(Format("Card Net UID {0} not found in hand", cardNetUid));

    // The old preview goes only once the new card is found. It goes before the copy is switched
    // on, because ClearPreview switches off the old copy, which may be the same object.
    ClearPreview();
    inspectionCard->Object().SetActive(style->allowInspection);
    if (!style->allowInspection)
        return;
    card->UpdateCardDragSettings(HeldStill);
    card->ToggleAllVisuals(false);
    _lastPreviewCard = card;
    _inspectionCard = inspectionCard;
    _inspectionCard->ToggleCardHandShadow(true);
    PlaceInspectionCard(card->VisualsHolder->Transform().Position());
}

void CardHandController::ClearPreview() {
    _useHalfPreview = false;
    if (Ref<Card3D> card = std::exchange(_lastPreviewCard, nullptr))
        card->ToggleAllVisuals(true);
    if (Ref<Card3D> inspectionCard = std::exchange(_inspectionCard, nullptr)) {
        inspectionCard->ToggleCardHandShadow(false);
        inspectionCard->Object().SetActive(false);
    }
}

// On desktops the inspection card's own camera would show the point far outside, often off the screen. So the card goes
// where that camera shows what the board's camera shows at the point, and is kept in view.
void CardHandController::PlaceInspectionCard(const Vector3& boardPoint) {
    if (PlatformUtils::IsMobileLayout() || !Board() || !Board()->InputCamera || !Board()->OrthoInputCamera)
        return _inspectionCard->Transform().SetPosition(boardPoint);
    const Camera& camera = *Board()->OrthoInputCamera;
    // The place in the view comes from the board's camera, but the depth from the inspection
    // card's own.
    const Vector3 seen = Board()->InputCamera->WorldToView(boardPoint);
    _inspectionCard->Transform().SetPosition(camera.ViewToWorld({seen.x, seen.y, camera.WorldToView(boardPoint).z}));
    _inspectionCard->KeepInView(camera);
}

// ---- Dragging ----

void CardHandController::SetDragCard(BoardState& board, const Ref<Card3D>& dragCard) {
    if (!dragCard)
        return;
    if (DoDetachedCardsReturn())
        ResetDetachedCards();
    _aimedCard = nullptr;
    _dragCard = dragCard;
    _dragCard->UpdateCardDragSettings(Dragged);
    _dragCard->Object().SetLayerOfTree(Layers::MatchDragging);
    EndLift(*_dragCard);
    Tutorial::Get().OnSetDragCard(board);
    if (!_inspectionCard)
        return;
    // The card takes over from its enlarged copy: it starts with the copy's rotation and scale,
    // and ScaleDragCard leads it back to its own scale.
    _dragCard->Transform().SetRotation(_inspectionCard->Transform().Rotation());
    _dragScaleRoutine.Stop();
    _dragScaleRoutine = StartRoutine(ScaleDragCard(_dragCard, _inspectionCard->Transform().LocalScale()));
}

// Both arguments are taken by value, as they have to outlive the call that starts the routine.
Routine CardHandController::ScaleDragCard(Ref<Card3D> card, Vector3 startScale) {
    Vector3 ownScale = card->Transform().LocalScale();
    card->Transform().SetLocalScale(startScale);
    // Lerp starts from the scale reached so far, so the change speeds up. With steps of 0.25 the
    // share left is 1, 0.75, 0.375, 0.09 and 0. The two factors must give a step above 0, or
    // progress would not reach 1.
    for (float progress = 0; card; progress += _detachScaleSpeed * _detachScaleInc) {
        card->Transform().SetLocalScale(Lerp(card->Transform().LocalScale(), ownScale, progress));
        if (progress >= 1)
            break;
        co_await NextFrame();
    }
}

void CardHandController::ClearDragCard() {
    if (_dragCard && !BelongsToOpponent())
        Tutorial::Get().OnReturnDragCard();
    // The field is emptied before SetLeavingCard, whose layout would pass over a card that is
    // still dragged.
    ApplyHandSettings(std::exchange(_dragCard, nullptr));
    SetLeavingCard(nullptr);
}

void CardHandController::SetLeavingCard(const Ref<Card3D>& card) {
    const Ref<Card3D> before = std::exchange(_leavingCard, card);
    // When the field is cleared for a card that is detached by now, its room has been given up
    // already and the layout stays as it is.
    if (before != card && (card || !IsLeaving(before)))
        RefreshHandLayout(Way::Slide);
}

void CardHandController::DetachDragCard() {
    Ref<Card3D> card = std::exchange(_dragCard, nullptr);
    if (!card) {
        // A card that is aimed was never dragged, and sinks back into its place until the history takes it away.
        _aimedCard = Lists::FindIf(_cards, [](const Ref<Card3D>& held) { return held && held->UseHalfHandPreview; });
        return;
    }
    _dragScaleRoutine.Stop();
    card->ResetScale();
    card->UpdateCardDragSettings(
        {.UseMomentum = true, .UseAnimator = false, .UseCollider = false, .UseShadows = !BelongsToOpponent()});
    card->Object().SetLayerOfTree(Layers::Default);
    if (!BelongsToOpponent()) {
        Tutorial::Get().OnPlayDragCard();
        if (auto momentum = GetComponent<CardMomentum>())
            momentum->SetCoast();
        for (DetachedCard& earlier : _detachedCards)
            Hide(earlier);
    }
    // Until it is in the list the card counts as part of the row, and MoveCard would draw it back.
    AddDetachedCard(card);
}

void CardHandController::AddDetachedCard(const Ref<Card3D>& card) {
    // Asked before the card is added, since being in the list may itself make it leaving. If it
    // was already, its room is given up and no layout is needed.
    const bool wasLeaving = IsLeaving(card);
    _detachedCards.push_back({card, Stopwatch::StartNew()});
    if (!wasLeaving)
        RefreshHandLayout(Way::Slide);
}

void CardHandController::ResetDetachedCards() {
    _aimedCard = nullptr;
    // RunDetachTimers calls this in each frame while the connection has issues, so it must not lay
    // out the hand for nothing.
    if (_detachedCards.empty())
        return;
    // The list is emptied before the layout, which could otherwise still count the cards as
    // leaving.
    for (const DetachedCard& detached : std::exchange(_detachedCards, {}))
        ApplyHandSettings(detached.Card);
    RefreshHandLayout(Way::Slide);
}

// A card that another player has let go of may not have been played, so it returns to the hand. The player's own was
// played, and only gets out of the way until the history comes.
bool CardHandController::DoDetachedCardsReturn() const {
    auto session = GameNetworkManager::Instance();
    return BelongsToOpponent() || (session && session->IsSpectating());
}

void CardHandController::RunDetachTimers() {
    // Without a connection nobody knows whether the host has heard of the play, and a card in no zone would look lost.
    if (auto session = GameNetworkManager::Instance(); session && session->IsHavingConnectionIssues())
        return ResetDetachedCards();
    // Runs from the back, so that erasing a card does not shift those still to be looked at.
    for (size_t i = _detachedCards.size(); i-- > 0;) {
        DetachedCard& detached = _detachedCards[i];
        if (!detached.Timer.IsRunning() || detached.Timer.ElapsedMilliseconds() <= DetachedMilliseconds)
            continue;
        if (DoDetachedCardsReturn()) {
            // The card has kept its place, so it slides back without a new layout.
            ApplyHandSettings(detached.Card);
            _detachedCards.erase(_detachedCards.begin() + static_cast<ptrdiff_t>(i));
        } else {
            // The player's own card stays listed while hidden, so that it still counts as leaving
            // until TakeCardAt removes it.
            Hide(detached);
        }
    }
}

void CardHandController::Hide(DetachedCard& detached) {
    detached.Timer.Stop();
    if (detached.Card)
        detached.Card->Object().SetActive(false);
}

void CardHandController::ApplyHandSettings(const Ref<Card3D>& card) {
    if (!card)
        return;
    // A ScaleDragCard that went on running would overwrite the reset scale in the next frame.
    _dragScaleRoutine.Stop();
    card->ResetScale();
    card->UpdateCardDragSettings(HeldStill);
    card->Object().SetActive(true);
    card->SetAnimating(false);
    card->Object().SetLayerOfTree(Layers::Default);
}
