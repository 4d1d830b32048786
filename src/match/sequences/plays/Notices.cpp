/*
 * Plays three kinds of log item that at most show a message or set lane icons, then end after a
 * frame. What to show comes from the item's ActionData. For a message, the wording depends on who
 * is looking: a player gets a server message, reworded by AboutOpponent where it concerns the
 * other side, and a watcher gets a text that is made for the side.
 */
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/WatcherTexts.h"
#include "match/hud/prompts/ErrorMessageController.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"

// Items that take one frame and move no card.

using SequenceUtils::SideOf;

// The conductor lets the computer seem to think before it.
SEQUENCE(SequenceAiDecision, EVENT_AI_DECISION);

Routine SequenceAiDecision::Execute(Ptr<MatchLogAnimationData>, Ref<BoardState>) {
    co_await NextFrame();
}

SEQUENCE(SequenceActionDisplayMessage, ACTION_DISPLAY_MESSAGE);

// Only the two messages with an opponent form are swapped. Others pass through unchanged.
static ServerUserMessage AboutOpponent(ServerUserMessage message) {
    using enum ServerUserMessage;
    return message == Discard_Hand_Full ? Discard_Hand_Full_Opponent
           : message == Deck_Empty      ? Deck_Empty_Opponent
                                        : message;
}

Routine SequenceActionDisplayMessage::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    const auto& item = data->ActionData;
    // The message's number travels in asset_hash, and a negative one shows nothing. The frame at
    // the end is awaited even then.
    if (auto line = ErrorMessageController::Instance(); line && item && item->asset_hash() >= 0) {
        auto message = ServerUserMessage(item->asset_hash());
        const PlayerControllerType side = SideOf(item->acting_player_instance_id());
        // A watcher has no side of his own, so the two messages below are worded for the side they
        // concern. Others are not shown to him.
        if (!GameNetworkManager::Instance()->IsSpectating())
            line->DisplayServerMessage(side == PlayerControllerType::Opponent ? AboutOpponent(message) : message);
        else if (message == ServerUserMessage::Discard_Hand_Full)
            line->DisplayNotice(WatcherTexts::WhoseHandIsFull(*board, side));
        else if (message == ServerUserMessage::Deck_Empty)
            line->DisplayNotice(WatcherTexts::WhoseDeckIsEmpty(*board, side));
    }
    co_await NextFrame();
}

SEQUENCE(SequenceLaneTypeChange, ACTION_LANE_TYPE_CHANGE);

Routine SequenceLaneTypeChange::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    using enum ClientGameZonePosition;
    if (!data->ActionData)
        co_return;
    // Without a right creature lane the board has a single lane, whose type goes to both icons.
    // Index 0 then sets Left and Right. On a board with two lanes index 0 sets only Left, and
    // index 1 only Right.
    bool isSingleLane = !board->FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, Right);
    for (const CcgRpc::HistoryLane& lane : data->ActionData->affected_lanes_array()) {
        auto type = CardLaneType(lane.lane_type()), extraType = CardLaneType(lane.extra_lane_type());
        if (lane.lane_index() <= 0)
            board->LaneTypes.SetCardLaneTypeIcon(type, extraType, Left, true);
        if (lane.lane_index() > 0 || isSingleLane)
            board->LaneTypes.SetCardLaneTypeIcon(type, extraType, Right, true);
    }
    board->MatchUI->SetCardLaneTooltips();
    co_await NextFrame();
}
