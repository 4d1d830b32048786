/*
 * Shows what another player is doing: the card they drag, the target they aim at and the display
 * while they choose. The pointer's state is kept per side in the board's
 * `ActiveInputVisualizations`. Drag and target items end the old entry before they write a new one
 * marked as driven by a sequence, and the end item clears only an entry with that mark. The
 * choosing display is started and stopped through the board.
 */
#include "cards/Card3D.h"
#include "match/board/BoardPlaces.h"
#include "match/board/BoardState.h"
#include "match/board/targeting/TargetingInputController.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

using namespace SequenceUtils;

// ---- Their pointer, in order with the other steps. While it is shown, instant messages about it are ignored ----

using Actuator = InputVisualizationCard::ActuationType;

// None, with a log line, for an item without a card.
static Ref<Card3D> FindHeldCard(const BoardState& board, const CcgRpc::HistoryItem& item) {
    if (!item.input_visualization().has_card())
        Log::Warning("The other player's pointer holds no card, so it is not shown.");
    return board.FindCardByNetUid(item.input_visualization().card().card_net_uid());
}

SEQUENCE(SequenceInputVisualizationDrag, ACTION_INPUT_DRAG) {
    const PlayerControllerType side = SideOf(data->ActionData->acting_player_instance_id());
    Ref<Card3D> card = FindHeldCard(*board, *data->ActionData);
    // A repeated drag of the same card changes nothing, so what is shown goes on without a
    // restart.
    if (card && card != board->ActiveInputVisualizations[side].Card) {
        board->EndInputVisualization(side);
        board->ActiveInputVisualizations[side] = {.Card = card, .Actuator = Actuator::Sequence};
    }
    co_await NextFrame();
}

SEQUENCE(SequenceInputVisualizationTarget, ACTION_INPUT_TARGET) {
    const PlayerControllerType side = SideOf(data->ActionData->acting_player_instance_id());
    if (Ref<Card3D> card = FindHeldCard(*board, *data->ActionData)) {
        // Unlike a drag, this starts afresh even for the same card, since the entry must now also
        // control the targeting arrow.
        board->EndInputVisualization(side);
        board->ActiveInputVisualizations[side] = {
            .Card = card, .Actuator = Actuator::Sequence, .IsControllingTargetController = true};
        // A card in the hand is moved to the drag place of its side and aims from there. A card
        // elsewhere aims from where it lies.
        if (card->ClientCard && card->ClientCard->GameZoneName == GameZoneName::Hand) {
            card->Transform().SetPosition(board->Places->Drag(side)->Position());
            card->Transform().SetRotation(board->Places->Drag(side)->Rotation());
        }
        const CcgRpc::HistoryCard& aimedAt = data->ActionData->input_visualization().target_card();
        // A target counts only if the item gives it a position and the board has an object for it.
        // Otherwise the arrow is taken away, while the card stays held.
        if (auto target = aimedAt.has_current_position() ? board->FindCardByNetUid(aimedAt.card_net_uid()) : nullptr) {
            board->TargetController->DragMove(*board, *card, target->Transform().Position());
            board->TargetController->SetTargetingContext(TargetingContext::Attack);
        } else {
            board->TargetController->DragEnd();
        }
    }
    co_await NextFrame();
}

SEQUENCE(SequenceInputVisualizationEnd, ACTION_INPUT_END) {
    const PlayerControllerType side = SideOf(data->ActionData->acting_player_instance_id());
    // An entry with another actuator is left to whatever started it.
    if (board->ActiveInputVisualizations[side].Actuator == Actuator::Sequence)
        board->EndInputVisualization(side);
    co_await NextFrame();
}

// ---- What shows that they are choosing ----

SEQUENCE(SequenceStartCustomUI, ACTION_START_CUSTOM_UI) {
    const CcgRpc::HistoryItem& item = *data->ActionData;
    // The display is for the opponent's choices only; the local player's own items end here.
    if (SideOf(item.acting_player_instance_id()) == PlayerControllerType::Player)
        co_return;
    Ptr<ClientCard> source = SequenceFxUtils::ModelOf(board->FindCardByNetUid(item.actor_card_net_uid()));
    // The acting card may have no object, for instance when it lies in a pile, so its model is
    // looked up there next. Without a model nothing is shown.
    if (!source && !(source = board->Piles.FindNonVisualClientCard(item.actor_card_net_uid())))
        co_return;
    auto display = SequenceFxUtils::LoadCardFx(board, SequenceFxUtils::FindFxDefinition(*data), source, nullptr);
    co_await display;
    // The load can end without an animation, and then there is no display to start.
    if (display->Anim)
        co_await board->StartOpponentCustomUI(display->Anim);
}

SEQUENCE(SequenceEndCustomUI, ACTION_END_CUSTOM_UI) {
    co_await board->StopOpponentCustomUI();
}
