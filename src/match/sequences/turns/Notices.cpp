/*
 * Plays three small items of the match log: a pause, a message from the server and a change of
 * lane types. A message is worded for whoever reads it: players get it from their own point of
 * view, watchers get a text about the side concerned.
 */
#include "config/match/LaneSides.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/WatcherTexts.h"
#include "match/hud/prompts/ErrorMessageController.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"

// Items that take one frame and move no card.

using SequenceUtils::SideOf;

// The conductor lets the computer seem to think before it.
SEQUENCE(SequenceAiDecision, EVENT_AI_DECISION) {
    co_await NextFrame();
}

// Server messages speak to the player who acted. When that was the opponent, Discard_Hand_Full
// becomes Discard_Hand_Full_Opponent, and a message without such a twin stays as it is.
static ServerUserMessage AboutOpponent(ServerUserMessage message) {
    using enum ServerUserMessage;
    return message == Discard_Hand_Full ? Discard_Hand_Full_Opponent
           : message == Deck_Empty      ? Deck_Empty_Opponent
                                        : message;
}

SEQUENCE(SequenceActionDisplayMessage, ACTION_DISPLAY_MESSAGE) {
    const auto& item = data->ActionData;
    // Zero is a valid message, a negative number is none. If anything is missing here, nothing is
    // shown, but the item still takes its frame.
    if (auto line = ErrorMessageController::Instance(); line && item && item->asset_hash() >= 0) {
        auto message = ServerUserMessage(item->asset_hash());
        const PlayerControllerType side = SideOf(item->acting_player_instance_id());
        if (!GameNetworkManager::Instance()->IsSpectating())
            line->DisplayServerMessage(side == PlayerControllerType::Opponent ? AboutOpponent(message) : message);
        else if (message == ServerUserMessage::Discard_Hand_Full)
            line->DisplayNotice(WatcherTexts::About(*board, side, "match.failfeedback.playersHandIsFull"));
        else if (message == ServerUserMessage::Deck_Empty)
            line->DisplayNotice(WatcherTexts::About(*board, side, "match.failfeedback.playersDeckIsEmpty"));
    }
    co_await NextFrame();
}

SEQUENCE(SequenceLaneTypeChange, ACTION_LANE_TYPE_CHANGE) {
    if (!data->ActionData)
        co_return;
    for (const CcgRpc::HistoryLane& lane : data->ActionData->affected_lanes_array())
        board->LaneTypes.SetCardLaneTypeIcon(CardLaneType(lane.lane_type()), CardLaneType(lane.extra_lane_type()),
                                             LaneSides::PositionOf(lane.lane_index()), WeatherStart::AtOnce);
    // Once is enough for all lanes, after the loop has set their icons.
    board->MatchUI->SetCardLaneTooltips();
    co_await NextFrame();
}
