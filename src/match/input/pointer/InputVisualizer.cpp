/*
 * Tells the others in the match what the player hovers over or drags. Each update describes the
 * present frame, compares it with the description kept from the last one and sends messages only
 * for the difference. While a secret choice is on offer, and for some seconds after, the
 * description is empty, which also ends whatever was shown before.
 */
#include "match/input/pointer/InputVisualizer.h"

#include "engine/GameTime.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"

// Nothing is shown for a while after a secret choice: the pointer still rests on what the player chose.
static constexpr float SecondsHiddenAfterSecret = 5;

void InputVisualizer::Update(const BoardInput& input, const RawInput& raw, const InputState& state) {
    // Pushed forward on each update with the choice on offer, so the wait counts from the last of
    // them: offered until 100, hidden up to and including 105.
    if (input.IsValidCardCommand(CardCommand::SecretChoice) && !BoardInput::IsSpectating())
        _secretChoiceHideTime = GameTime::Now() + SecondsHiddenAfterSecret;
    const std::optional<Shown> next =
        GameTime::Now() <= _secretChoiceHideTime ? std::nullopt : Describe(input, raw, state);
    const std::optional<Shown> last = std::exchange(_visualizationState, next);
    if (next == last)
        return;
    // The same type and card with another lane continues the drag, so no end is sent in between.
    // Moving the pointer from one card to another sends an end first and then the new hover.
    const bool goesOn = last && next && last->Type == next->Type && last->Card == next->Card;
    if (last && !goesOn)
        Send(input, {CcgRpc::INPUT_INSTANT_END});
    if (next)
        Send(input, *next);
}

std::optional<InputVisualizer::Shown> InputVisualizer::Describe(const BoardInput& input, const RawInput& raw,
                                                                const InputState& state) {
    if (state.State == InputStateType::Dragging && !input.Conductor().IsTargetingReticleActive()) {
        const BoardContext board = input.Board().QueryBoardContext(raw.worldPosition);
        // The lane is 1 over the right lane of either side, and 0 everywhere else, also outside
        // both lanes.
        return Shown{CcgRpc::INPUT_INSTANT_DRAG, state.CommandContext.SourceCardId,
                     board.overMyLaneRight || board.overOpponentLaneRight ? 1 : 0};
    }
    if (raw.cardUnderPointer)
        return Shown{CcgRpc::INPUT_INSTANT_HOVER, raw.cardUnderPointerId};
    return std::nullopt;
}

void InputVisualizer::Send(const BoardInput& input, const Shown& shown) {
    CcgRpc::InputVisualization message;
    message.set_type(shown.Type);
    message.set_card_net_uid(shown.Card.Id);
    message.set_drag_lane_index(shown.DragLaneIndex);
    GameNetworkManager::Instance()->SendInputVisualization(message, input.Hud().HasSpectators());
}
