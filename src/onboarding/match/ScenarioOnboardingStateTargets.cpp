/*
 * Finds what the arrow of a match hint points at and keeps the enlarged card of a hint in step
 * with the windows above it. ShowArrows turns the target type of the hint into transforms on the
 * board and asks for one arrow for each, but hands the inspection types to ShowInspection, which
 * requests a locked card preview from the board conductor. EachFrame then hides or shows that
 * preview as windows cover it, and OnShown moves the text box aside for it on phones. The preview
 * itself belongs to the board, so these methods share it through the board's InspectionCard and
 * IsInspectionLocked.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "match/board/BoardPlaces.h"
#include "match/board/BoardState.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/MagicaRing.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/BoardConductor.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "onboarding/match/ScenarioOnboardingState.h"
#include "ui/PlatformUtils.h"
#include "ui/loading/LoadingScreenManager.h"

namespace {

using Type = DoinkerArrowTargetType;
using Targets = std::vector<Ref<Transform>>;
using Cards = std::vector<Ref<Card3D>>;
using enum PlayerControllerType;
using enum ClientGameZonePosition;

// From left to right.
Cards CardsIn(const BoardState& board, GameZoneName name, PlayerControllerType side) {
    Cards cards;
    for (const Ref<IClientGameZone>& zone : board.FindAllLanes<IClientGameZone>(name, side))
        std::ranges::copy(zone->AllCards(), std::back_inserter(cards));
    return cards;
}

// None on a board without that lane.
Ref<Transform> Lane(const BoardState& board, PlayerControllerType side, ClientGameZonePosition position) {
    auto lane = board.FindLane(GameZoneName::CreatureBoard, side, position);
    return lane ? &lane->Transform() : nullptr;
}

Targets BothLanes(const BoardState& board, PlayerControllerType side) {
    Targets lanes{Lane(board, side, Left), Lane(board, side, Right)};
    // Missing lanes are dropped here, whereas the cases for a single lane pass on a none entry. A
    // board with only a left lane gives a list of one.
    std::erase_if(lanes, [](const Ref<Transform>& lane) { return !lane; });
    return lanes;
}

Targets VisualsOf(const Cards& cards) {
    Targets targets;
    for (const Ref<Card3D>& card : cards)
        targets.push_back(&card->VisualsHolder->Transform());
    return targets;
}

Ref<Transform> PowerOfFirst(const Cards& cards) {
    // Each step may come up empty: no cards, no attack element on the card, or an element without
    // scene objects. All of them end in none.
    auto* power = cards.empty() ? nullptr : cards.front()->CardUI->FindCardVisualElement(CardVisualElement::Attack);
    return power && power->HasSceneObjects() ? &power->GetSceneObjectTransform(0) : nullptr;
}

// An entry is none where the target should exist but doesn't.
Targets FindTargets(const BoardState& board, Type type) {
    switch (type) {
        case Type::HandCard:
        case Type::HandCardLast: {
            Targets hand = VisualsOf(CardsIn(board, GameZoneName::Hand, Player));
            // An empty hand still gives a list with one entry, which is none, so that ShowArrow is
            // called for it.
            return {hand.empty() ? nullptr : type == Type::HandCard ? hand.front() : hand.back()};
        }
        case Type::OpponentAvatarHealth:
            return {board.Places->Of(GameZoneName::AvatarBoard, Opponent)};
        case Type::PlayerAvatarHealth:
            return {board.Places->Of(GameZoneName::AvatarBoard, Player)};
        case Type::EndTurnButton: {
            Button& button = *board.MatchUI->EndTurnButton;
            // A button that can't be pressed gives an empty list instead of a none entry, so
            // ShowArrow isn't called at all.
            return button.IsInteractable() ? Targets{&button.Transform()} : Targets{};
        }
        case Type::MagicaIndicator:
            return {&board.MatchUI->APCounters[Player]->Transform()};
        case Type::MagicaRing:
            return {&board.Board3DUI->MagicaRings[Player]->Transform()};
        case Type::LanePlayerLeft:
            return {Lane(board, Player, Left)};
        case Type::LanePlayerRight:
            return {Lane(board, Player, Right)};
        case Type::LanePlayerBoth:
            return BothLanes(board, Player);
        case Type::LaneOpponentLeft:
            return {Lane(board, Opponent, Left)};
        case Type::LaneOpponentRight:
            return {Lane(board, Opponent, Right)};
        case Type::LaneOppontentBoth:
            return BothLanes(board, Opponent);
        case Type::OpponentBoardCards:
            return VisualsOf(CardsIn(board, GameZoneName::CreatureBoard, Opponent));
        case Type::PlayerBoardCards:
            return VisualsOf(CardsIn(board, GameZoneName::CreatureBoard, Player));
        case Type::OpponentBoardCardAnyAttack:
            return {PowerOfFirst(CardsIn(board, GameZoneName::CreatureBoard, Opponent))};
        case Type::DragCard:
            // Has no target on the board. It is listed so that it doesn't end in the warning
            // below.
            return {nullptr};
        default:
            Log::Warning(Format("ScenarioOnboardingState.ProcessDoinkerArrow() unhandled target type:{0}", type));
            return {nullptr};
    }
}

}  // namespace

void ScenarioOnboardingState::ShowArrows(DoinkerStateData& state) {
    const DoinkerData& doinker = *state.DoinkerToShow;
    // Relies on the order of the enum: the inspection types have to stay together between these
    // two, or they fall through to FindTargets and its warning.
    if (doinker.ArrowTargetType >= Type::HandInspectionCardAny &&
        doinker.ArrowTargetType <= Type::OpponentBoardInspectionCardSpecific)
        return ShowInspection(state);
    // None entries are passed on too, so ShowArrow has to cope with a missing target.
    for (const Ref<::Transform>& target : FindTargets(Board(), doinker.ArrowTargetType))
        ShowArrow(state, target, doinker.ArrowDirection);
}

// Shows an enlarged copy of the card. Its arrow stays invisible, because the copy shows clearly what is meant.
void ScenarioOnboardingState::ShowInspection(DoinkerStateData& state) {
    const DoinkerData& doinker = *state.DoinkerToShow;
    const Type type = doinker.ArrowTargetType;
    const bool isInHand = type == Type::HandInspectionCardAny || type == Type::HandInspectionCardSpecific;
    const bool isAny = type == Type::HandInspectionCardAny || type == Type::OpponentBoardInspectionCardAny;
    const Cards cards = isInHand ? CardsIn(Board(), GameZoneName::Hand, Player)
                                 : CardsIn(Board(), GameZoneName::CreatureBoard, Opponent);
    // The types with Any take the first card of the list, the specific ones the first whose CardId
    // equals IntValue1 of the hint.
    auto card = std::ranges::find_if(
        cards, [&](const Ref<Card3D>& card) { return isAny || card->ClientCard->CardId == doinker.IntValue1; });
    if (card == cards.end())
        return ShowArrow(state, nullptr, doinker.ArrowDirection);

    // The preview that is up goes first, then the locked one is requested for the hint. The lock
    // is what EachFrame and OnShown go by when they treat the enlarged card as part of a hint.
    _boardConductor->ClearCardPreview();
    _boardConductor->ReceiveCardPreviewRequest({.SourceCard = *card, .IsPreviewLocked = true}, true);
    // Keeps in the state of the hint which card is shown enlarged for it.
    state.InspectionCardNetUid = (*card)->NetUid().Id;
    // Only matters for a card on the opponent's board: in the left lane its arrow points left,
    // otherwise right. A card in the hand keeps the direction that the hint gives.
    const bool isLeft = Board().FindGameZoneWithCard(*card)->ClientGameZonePosition() == Left;
    const auto towardsLane = isLeft ? DoinkerArrowDirection::Left : DoinkerArrowDirection::Right;
    ShowArrow(state, &Board().InspectionCard->Transform(), isInHand ? doinker.ArrowDirection : towardsLane, true);
}

// A box would lie over the buttons of the options, or of another window that the player has opened.
bool ScenarioOnboardingState::MayAppear() const {
    return !TutorialTextBoxManager::Instance()->IsCovered();
}

// The enlarged card of a hint is drawn over all windows, too, so it hides with its hint behind what the player opens.
// It also waits for the loading screen when a match is joined again.
void ScenarioOnboardingState::EachFrame() {
    // Runs before the board and its enlarged card exist, too, so both are checked before anything
    // else is touched.
    const Ref<BoardState>& board = _boardConductor->BoardState;
    if (!board || !board->InspectionCard)
        return;
    TeachRing();
    TeachProphecy();
    // Only a locked preview can count as covered. One that isn't locked stays visible whatever is
    // open.
    const bool isCovered = board->IsInspectionLocked &&
                           (TutorialTextBoxManager::Instance()->IsCovered() || LoadingScreenManager::Opacity() > 0);
    auto card = board->InspectionCard->GetComponent<Card3D>();
    // Equal values mean that the visuals are in the wrong state: active while covered, or inactive
    // while free. Toggling only then avoids doing it again in every frame.
    if (card->VisualsHolder->IsActiveSelf() == isCovered)
        card->ToggleAllVisuals(!isCovered);
}

// On phones an enlarged card, which is drawn over all boxes, leaves room only beside it.
void ScenarioOnboardingState::OnShown(DoinkerStateData&, const Ref<TutorialTextBox>& box) {
    const BoardState& board = Board();
    // The box stays where it is unless the layout is a mobile one and a locked enlarged card is up
    // at this moment.
    if (!PlatformUtils::IsMobileLayout() || !box || !board.IsInspectionLocked || !board.InspectionCard->IsActive())
        return;
    const Camera& camera = *board.OrthoInputCamera;
    const float width = camera.PixelSize().x;
    // The box goes to the side that the card leaves free. On a screen 1000 pixels wide, a card at
    // x 300 lies left of 500, so the box is sent to the right by 1000.
    const bool isLeft = camera.WorldToScreen(board.InspectionCard->Transform().Position()).x < width / 2;
    // Too far on purpose: the box stops at the edge of the screen.
    box->UpdateXPosition(isLeft ? width : -width);
}
