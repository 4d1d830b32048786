/*
 * Runs the choice of a card to discard from a full lane. OnDiscardStart stores the played card and
 * its lane, then Update has to be called each frame: it places the played card beside the lane and
 * opens the window once the lane is ready. ToggleDiscardCard changes the selection, and the
 * window's buttons end the choice through Close. The outcome is then read from Choice and
 * SelectedCard, which outlast the references to the lane and the played card.
 */
#include "match/hud/prompts/DiscardController.h"

#include "cards/Card3D.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "match/board/CommandStates.h"
#include "match/board/zones/CardHandController.h"
#include "match/board/zones/GameBoardLane.h"
#include "match/board/zones/SupportLane.h"
#include "match/hud/prompts/DiscardWin.h"

DESCRIBE(DiscardController) {}

void DiscardController::Initialize(Ref<DiscardWin> window) {
    _window = window;
    _window->OnConfirmPressed.Add(this, &DiscardController::OnDiscardConfirmed);
    _window->OnCancelPressed.Add(this, &DiscardController::OnDiscardRejected);
    _window->Object().SetActive(false);
}

void DiscardController::OnDiscardStart(Ref<Card3D> replaceCard, Ref<IClientGameZone> lane,
                                       Ref<IClientGameZone> fromZone) {
    _newReplaceCard = replaceCard;
    _discardLane = lane;
    _fromZone = fromZone;
    _possibleDiscardCards.clear();
    _selectedCard = nullptr;
    _choice = DiscardChoice::None;
    // No real count equals -1, so the first Update sees a change and places the played card even
    // if the lane's count then stays the same.
    _laneCardCount = -1;
    _showing = false;
    if (lane.As<GameBoardLane>())
        _window->CreatureLanePlacement();
    else
        _window->SupportLanePlacement();
}

void DiscardController::Update(const CcgRpc::CardCommandList& list, const Camera& camera) {
    if (_showing || !_discardLane || !_newReplaceCard)
        return;
    const int count = _discardLane->GetCardCount();
    // The stored count is replaced before IsLaneReady, which reads it.
    const bool hasLaneChanged = std::exchange(_laneCardCount, count) != count;
    if (IsLaneReady(list))
        Open();
    // Placement starts new tweens, so it runs only when the count changes and once more on
    // opening, when the cards are at rest; running it each frame would restart the movement over
    // and over.
    if (_showing || hasLaneChanged)
        ApplyDiscardCardPlacement(camera);
}

// False while the board still shows what led to the list: the lane isn't full yet, or its cards are on their way.
bool DiscardController::IsLaneReady(const CcgRpc::CardCommandList& list) const {
    const Ref<GameBoardLane> creatures = _discardLane.As<GameBoardLane>();
    // Being full is not enough: each card in the lane must also be named in the command list and
    // have stopped animating. A card that the list doesn't name keeps the window closed.
    return _laneCardCount >= (creatures ? creatures->MaxItemCount : SupportLane::MaxSupportLaneSize_) &&
           std::ranges::all_of(_discardLane->AllCards(), [&](const Ref<Card3D>& card) {
               return Includes(list.full_lane_card_uids(), card->NetUid()) && !card->Animating();
           });
}

void DiscardController::Open() {
    _showing = true;
    _window->ToggleVisible(true);
    _window->UpdateUi(false);
    // Indestructible cards fill the lane like others but can't be chosen, so they are taken out of
    // this copy and not out of the lane.
    _possibleDiscardCards = _discardLane->AllCards();
    std::erase_if(_possibleDiscardCards, [](const Ref<Card3D>& card) {
        return card->ClientCard->GetAttributeValue(AttributeType::Indestructible) > 0;
    });
    UpdateHighlights();
}

// The played card waits beside the lane, towards the middle of the board.
void DiscardController::ApplyDiscardCardPlacement(const Camera& camera) {
    const Vector3 lane = _discardLane->Transform().Position();
    float minX = lane.x, maxX = lane.x, minZ = lane.z;
    for (const Ref<Card3D>& card : _discardLane->AllCards()) {
        const Vector3 slot = _discardLane->FindCardPosition(card->NetUid().Id);
        const Vector3 size = card->GetCardBounds();
        // A whole card width is added to the slot's centre, not half, which leaves a gap of half a
        // card. With a slot at x = 4 and all cards 2 wide, maxX is 6 and the played card's centre
        // goes to 7, so its edge is at 6 and the lane card's at 5.
        minX = std::min(minX, slot.x - size.x);
        maxX = std::max(maxX, slot.x + size.x);
        minZ = std::min(minZ, slot.z - size.z / 2);
    }
    const Vector3 extents = _newReplaceCard->GetCardBounds() / 2;
    const bool isSupport = !_discardLane.As<GameBoardLane>();
    const bool isLeft = _discardLane->ClientGameZonePosition() == ClientGameZonePosition::Left;
    Vector3 place{isLeft ? maxX + extents.x : minX - extents.x, lane.y, isSupport ? minZ : lane.z};

    ::Transform& played = _newReplaceCard->Transform();
    // Moving along the line to the camera raises the card while it still covers the same point on
    // the screen.
    place += (camera.Transform().Position() - place).Normalized() * played.Position().y;
    if (isSupport)
        place.z += extents.z;
    Tween::Position(played, place, {.Seconds = 0.25f, .Curve = Curve::EaseInOut});
    Tween::Rotation(played, Quaternion::Identity, {.Seconds = 0.25f, .Curve = Curve::EaseInOut});
}

// Before the window opens and after it closes the list is empty, so no card can be selected then.
// A second press on the selected card clears the selection, which hides the confirm button again.
void DiscardController::ToggleDiscardCard(Ref<Card3D> card) {
    if (_choice != DiscardChoice::None || !card || std::ranges::count(_possibleDiscardCards, card) == 0)
        return;
    _selectedCard = card == _selectedCard ? nullptr : card;
    UpdateHighlights();
    _window->UpdateUi(static_cast<bool>(_selectedCard));
}

void DiscardController::UpdateHighlights() {
    for (const Ref<Card3D>& card : _possibleDiscardCards) {
        if (card)
            card->SetGlowState(card == _selectedCard ? CardGlowState::TargetableHover : CardGlowState::Targetable);
    }
}

void DiscardController::OnDiscardConfirmed() {
    if (!_selectedCard || _choice != DiscardChoice::None)
        return;
    // A card played from the hand is handed back to it as detached. This must come before Close,
    // which drops the reference to the card.
    if (auto hand = _fromZone.As<CardHandController>())
        hand->AddDetachedCard(_newReplaceCard);
    Close(DiscardChoice::Discard);
}

void DiscardController::OnDiscardRejected() {
    if (_newReplaceCard) {
        // The card may still be on its way to its place beside the lane; its tweens are stopped
        // and its animating flag is cleared so that nothing here holds it any longer.
        Tween::StopAll(_newReplaceCard->Transform());
        _newReplaceCard->SetAnimating(false);
    }
    _selectedCard = nullptr;
    Close(DiscardChoice::Cancel);
}

// Clearing the lane and the played card makes later Update calls return at once. The selected card
// is left alone, since the caller still needs it after a confirmation.
void DiscardController::Close(DiscardChoice choice) {
    _choice = choice;
    _window->ToggleVisible(false);
    _possibleDiscardCards.clear();
    _discardLane = nullptr;
    _newReplaceCard = nullptr;
}
