/*
 * Connects the match and the windows with the lesson that is running, if there is one. Lesson() is
 * looked up anew on each call, so nothing here holds on to a lesson that has ended. Without a
 * lesson, notifications do nothing and the Try methods allow the move, so an ordinary match runs
 * unhindered. Text boxes and the glossary don't depend on a lesson: they go through
 * TutorialTextBoxManager and the shared glossary controller.
 */
#include "onboarding/ClientTutorial.h"

#include "base/ClassWide.h"
#include "cards/Card3D.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "onboarding/GlossaryController.h"
#include "onboarding/match/ScenarioOnboardingState.h"

static ClassWide<GlossaryController> glossary;

// None on a board that stands outside the scene of a match.
static Ref<ScenarioOnboardingState> Lesson() {
    return ScenarioOnboardingState::Instance();
}

static void Raise(DoinkerClientEventType event) {
    if (Lesson())
        Lesson()->HandleOnClientEvent(event);
}

void ClientTutorial::InitScenario(BoardState& board) {
    if (Lesson())
        Lesson()->Init(board);
}

// A drag raises HandSetDragCard here and then settles it in one of two ways: OnReturnDragCard
// takes the event back, and OnPlayDragCard finishes it.
void ClientTutorial::OnSetDragCard(BoardState&) {
    Raise(DoinkerClientEventType::HandSetDragCard);
}

void ClientTutorial::OnReturnDragCard() {
    if (Lesson())
        Lesson()->TakeBackClientEvent(DoinkerClientEventType::HandSetDragCard);
}

void ClientTutorial::OnPlayDragCard() {
    if (Lesson())
        Lesson()->FinishClientEvent(DoinkerClientEventType::HandSetDragCard);
}

void ClientTutorial::OnTargetingDragStart(BoardState&) {
    Raise(DoinkerClientEventType::PlayerStartTargetingDrag);
}

void ClientTutorial::OnEndTurnButtonPressed(BoardState&) {
    Raise(DoinkerClientEventType::EndTurnButtonPressed);
}

// Without a lesson the answer is true, as in the other Try methods, so that a missing lesson never
// blocks a move.
bool ClientTutorial::TryBoardStartTargetingDrag(const CcgRpc::CardCommandList& commands) {
    return !Lesson() || Lesson()->TryBoardStartTargetingDrag(commands);
}

bool ClientTutorial::TryAttackCard(const CcgRpc::CardCommandList& commands, Ref<Card3D> attacker, Ref<Card3D> target) {
    if (!Lesson())
        return true;
    const bool isAllowed = Lesson()->TryAttackCard(commands, attacker, target);
    // Only an allowed attack finishes the event that OnTargetingDragStart raised. After a refused
    // one it stays unfinished.
    if (isAllowed)
        Lesson()->FinishClientEvent(DoinkerClientEventType::PlayerStartTargetingDrag);
    return isAllowed;
}

bool ClientTutorial::TryEndTurnButtonPress(const CcgRpc::CardCommandList& commands) {
    return !Lesson() || Lesson()->TryEndTurnButtonPress(commands);
}

bool ClientTutorial::IsConfirmTextboxVisible() {
    auto boxes = TutorialTextBoxManager::Instance();
    return boxes && boxes->IsConfirmTextboxVisible();
}

// None when no box is shown, and also when the box is covered, so a caller gets only a box that
// the player can see.
Ref<SceneObject> ClientTutorial::VisibleTextbox() {
    auto boxes = TutorialTextBoxManager::Instance();
    return boxes && boxes->IsAnyTextboxVisible() && !boxes->IsCovered() ? &boxes->Object() : nullptr;
}

void ClientTutorial::ShowGlossaryWindow() {
    glossary->ShowGlossaryWindow();
}

void ClientTutorial::HideGlossaryWin() {
    glossary->HideGlossaryWin();
}

bool ClientTutorial::IsGlossaryWinVisible() {
    return glossary->IsGlossaryWinVisible();
}

void ClientTutorial::ReceiveDoinkerData(int32_t idToShow, int32_t idToHide) {
    if (Lesson())
        Lesson()->ReceiveDoinkerData({idToShow}, {idToHide});
}

// Asks the lesson, unlike IsConfirmTextboxVisible, which asks the box manager and so can be true
// without a lesson.
bool ClientTutorial::HasConfirmBoxVisible() {
    return Lesson() && Lesson()->HasConfirmBoxVisible();
}

void ClientTutorial::OnTurnStart(bool isLocalPlayersTurn) {
    if (Lesson())
        Lesson()->OnTurnStart(isLocalPlayersTurn ? PlayerControllerType::Player : PlayerControllerType::Opponent);
}

void ClientTutorial::OnMatchEnd() {
    if (Lesson())
        Lesson()->EndAllHints();
}

void ClientTutorial::SetLocalPlayerTurnCount(int32_t turnCount, int32_t opponentsTurnCount, bool isLocalPlayersTurn) {
    if (Lesson())
        Lesson()->SetLocalPlayerTurnCount(turnCount, opponentsTurnCount, isLocalPlayersTurn);
}
