/*
 * Shows on the board and in the HUD whose turn it is, when a turn starts, when it ends and when
 * control changes in between. The acting player in the item's header decides the side. The end
 * takes back what the start has set: the avatar's mark, IsMyTurn and, for the local player, the
 * end turn button. A change of control leaves the avatars alone.
 */
#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"
#include "ui/neighbours/Tutorial.h"

using namespace SequenceUtils;

static PlayerControllerType ActingSide(const MatchLogAnimationData& data) {
    return SideOf(data.HeaderContext->acting_player_instance_id());
}

// Keeps the avatar's display and IsMyTurn in step. It changes the given side alone, so the mark of
// the other side goes only with its own turn end. A side without an avatar zone is passed over.
static void MarkTurn(BoardState& board, PlayerControllerType side, bool isTheirs) {
    if (auto player = board.FindAvatarZone(side)) {
        player->ToggleCurrentTurn(isTheirs);
        player->GetPlayerState()->IsMyTurn = isTheirs;
    }
}

class SequenceTurnStart : public AnimationSequence {
    SEQUENCE_MEMBERS(SequenceTurnStart, EVENT_TURN_START)

private:
    // Expects a banner that is already shown. Execute awaits this routine, so whatever follows
    // there happens after the banner has gone.
    Routine HoldBanner(Ref<MatchUI> hud) const {
        co_await WaitSeconds(PlayerTurnWidgetDuration);
        hud->HidePlayerTurnWidget();
    }

    float PlayerTurnWidgetDuration = 1.5f;
    // Belongs to the instance, so it tells the first turn only while the same object plays the
    // turns of a match. The first Execute clears it, whether or not a banner is shown.
    bool _isFirstTurn = true;
};
DESCRIBE(SequenceTurnStart, PlayerTurnWidgetDuration);

Routine SequenceTurnStart::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    const PlayerControllerType side = ActingSide(*data);
    const bool isLocal = side == PlayerControllerType::Player;
    Ref<MatchUI> hud = board->MatchUI;
    hud->SetIsPlayerTurn(isLocal);

    // The mulligan has told already who begins, and without an intro the player has come into a match that began long
    // ago.
    const bool tellsWhoBegins = std::exchange(_isFirstTurn, false) && board->IntroPlayed &&
                                !board->MulliganIntroPlayed && !GameNetworkManager::Instance()->IsSpectating();
    // Players go for a card while they are still told that they begin.
    if (isLocal)
        MakeRoomForDraw(*board);
    // This banner takes the place of the usual one below, so the local player doesn't see two in a
    // row. It is also the only banner for an opponent's turn.
    if (tellsWhoBegins) {
        hud->ShowPlayerTurnWidgetFirstTurn(isLocal);
        co_await HoldBanner(hud);
    }
    if (isLocal) {
        // The turn is opened before the usual banner, so the button can be pressed while that
        // banner still stands. After a first turn banner it opens only once the banner has gone.
        board->SetIsLocalPlayersTurn(true);
        hud->SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Enabled);
        if (!tellsWhoBegins) {
            hud->ShowPlayerTurnWidget();
            co_await HoldBanner(hud);
        }
    }
    MarkTurn(*board, side, true);
    hud->ResetAllTurnTimers();
    Tutorial::Get().OnTurnStart(isLocal);
    co_await NextFrame();
}

SEQUENCE(SequenceTurnEnd, EVENT_TURN_END) {
    const PlayerControllerType side = ActingSide(*data);
    if (side == PlayerControllerType::Player) {
        board->SetIsLocalPlayersTurn(false);
        board->MatchUI->SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Disabled);
        // Players go for a card as soon as their next turn begins.
        MakeRoomForDraw(*board);
    }
    board->Board3DUI->SetRingCanUseState(side, false);
    MarkTurn(*board, side, false);
    if (auto player = board->FindAvatarZone(side))
        player->UpdateExpertiseValue(*board, false);

    // Goes through the zones without asking whose turn has ended, so no card is left detached or
    // floating.
    for (const auto& zone : board->ClientGameZones) {
        if (auto hand = zone.As<CardHandController>())
            hand->ResetDetachedCards();
        for (const auto& card : zone->AllCards())
            card->SetCardFloatingState(false);
    }
    if (board->MatchUI->DiscardController)
        board->MatchUI->DiscardController->OnDiscardRejected();
    board->MatchUI->ResetAllTurnTimers();
    co_await NextFrame();
}

// Somebody else decides from now on, in the middle of a turn.
SEQUENCE(SequenceSetTurnControl, EVENT_SET_TURN_CONTROL) {
    // The acting player of this item is the one who has control from now on.
    const bool isLocal = ActingSide(*data) == PlayerControllerType::Player;
    board->MatchUI->SetIsPlayerTurn(isLocal);
    board->MatchUI->SetEndTurnButtonState(isLocal ? EndTurnButtonState::EndTurnButton_Enabled
                                                  : EndTurnButtonState::EndTurnButton_Disabled);
    board->OnTurnControlChange();
    co_await NextFrame();
}
