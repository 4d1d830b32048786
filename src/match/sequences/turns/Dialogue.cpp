/*
 * Plays two kinds of turn item: a spoken line of the match and a change of the tutorial's
 * pointers. Both wait for something on the screen to finish and set a deadline beside it, so a
 * window that stays open cannot hold up the sequence for good.
 */
#include "match/sequences/turns/Dialogue.h"
#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"
#include "ui/neighbours/Tutorial.h"

using namespace SequenceUtils;

static constexpr float MaxVisibleDialogueWaitSec_ = 30;
static constexpr float MaxVisibleDoinkerWaitSec_ = 5;

Routine SpeakMatchDialogue(Ref<BoardState> board, int32_t dialogueId) {
    auto line = FindById(GameManager::Instance().Config->MatchDialogues, dialogueId);
    auto isLeaving = [] { return GameNetworkManager::Instance()->IsConcedingMatch(); };
    if (!line || isLeaving())
        co_return;
    MatchDialogueController& speakers = *board->MatchUI->DialogueController;
    speakers.ShowMatchDialogue(*line);
    const float end = GameTime::Now() + MaxVisibleDialogueWaitSec_;
    // The lambda may refer to the locals, because they live in the routine's frame for as long as
    // the wait lasts.
    co_await WaitUntil([&] { return !speakers.IsDialogueActive() || GameTime::Now() >= end || isLeaving(); });
    // The wait has three ends, and only a concession cancels the line. A line that has merely
    // outlasted the deadline is left on the screen.
    if (isLeaving())
        speakers.TryCancelActiveDialogues();
}

SEQUENCE(SequenceShowDialogue, ACTION_DIALOGUE) {
    if (SideOf(data->ActionData->acting_player_instance_id()) == PlayerControllerType::Player)
        co_await SpeakMatchDialogue(board, data->ActionData->dialogue_id());
}

// Shows and hides the pointers of the tutorial.
SEQUENCE(SequenceDoinkerArrow, ACTION_DOINKER) {
    const CcgRpc::Doinker& pointers = data->ActionData->doinker_information();
    Tutorial::Get().ReceiveDoinkerData(pointers.doinker_id_show(), pointers.doinker_id_hide());
    const float end = GameTime::Now() + MaxVisibleDoinkerWaitSec_;
    co_await WaitUntil([end] { return !Tutorial::Get().HasConfirmBoxVisible() || GameTime::Now() >= end; });
    co_await NextFrame();
}
