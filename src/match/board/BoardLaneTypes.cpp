/*
 * Tells the layout of the creature lanes and keeps the types of a lane and the signs on its half
 * of the board in step. `SetCardLaneTypeIcon` writes the types to the lanes of both players and to
 * the visuals. `FindLaneTypeIconPosition` later compares against what the lanes hold, so it finds
 * a sign only after that.
 */
#include "match/board/BoardLaneTypes.h"

#include <algorithm>

#include "config/match/LaneSides.h"
#include "match/board/BoardState.h"
#include "match/board/mat/BoardStateLanevisuals.h"
#include "match/board/zones/GameBoardLane.h"

BoardLaneTypes::BoardLaneTypes(BoardState& board) : _board(&board) {}

BoardLaneType BoardLaneTypes::GetLaneType() const {
    auto lanes = _board->FindAllLanes<GameBoardLane>(GameZoneName::CreatureBoard, PlayerControllerType::Player);
    auto hasSize = [&](int size) {
        return std::ranges::any_of(lanes, [&](const auto& lane) { return lane->MaxItemCount == size; });
    };
    // The count is tested first, so one lane of 6 is `Single`. Sizes 6 and 2 give `SixAndTwo`, in
    // either order; 4 and 4 match no pair and give `Double`, as does a board without lanes.
    if (lanes.size() == 1)
        return BoardLaneType::Single;
    if (hasSize(6) && hasSize(2))
        return BoardLaneType::SixAndTwo;
    return hasSize(4) && hasSize(2) ? BoardLaneType::FourAndTwo : BoardLaneType::Double;
}

BoardStateLanevisuals& BoardLaneTypes::VisualsOf(ClientGameZonePosition position) const {
    return position == ClientGameZonePosition::Left ? *_board->LeftLaneVisuals : *_board->RightLaneVisuals;
}

void BoardLaneTypes::SetCardLaneTypeIcon(CardLaneType type, CardLaneType extraType, ClientGameZonePosition position,
                                         WeatherStart weather) {
    for (PlayerControllerType side : BothPlayers) {
        if (auto lane = _board->FindLane(GameZoneName::CreatureBoard, side, position)) {
            lane->SetLaneType(type);
            lane->SetExtraLaneType(extraType);
        }
    }
    VisualsOf(position).SetData(type, extraType, position, weather);
    using enum ClientGameZonePosition;
    // The lanes must exist by now. As long as the player has no right lane, a call for the left
    // one overwrites the right half, too.
    if (position == Left && !_board->FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, Right))
        VisualsOf(Right).SetData(type, extraType, Right, weather);
}

void BoardLaneTypes::SetCardLaneTypeIcon(const CcgRpc::MessageDynamicCardLane& lane, WeatherStart weather) {
    SetCardLaneTypeIcon(static_cast<CardLaneType>(lane.lane_type()), static_cast<CardLaneType>(lane.extra_lane_type()),
                        LaneSides::PositionOf(lane.lane_index()), weather);
}

Vector3 BoardLaneTypes::FindLaneTypeIconPosition(ClientGameZonePosition position, CardLaneType type) const {
    auto lane = _board->FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, position);
    // Zero stands for "no such sign here", so callers have to tell it from a real position.
    if (!lane || (type != lane->LaneType() && type != lane->ExtraLaneType()))
        return Vector3::Zero;
    // If both types are the same, the default sign wins.
    return VisualsOf(position).GetLaneIconPosition(type == lane->LaneType() ? IconPositionType::Default
                                                                            : IconPositionType::Extra);
}

Vector3 BoardLaneTypes::GetLaneIconPosition(ClientGameZonePosition position, IconPositionType icon) const {
    return VisualsOf(position).GetLaneIconPosition(icon);
}

void BoardLaneTypes::PlayLanePersistentFx(ClientGameZonePosition position, IconPositionType icon) {
    VisualsOf(position).PlayPersistentFxEnter(icon);
}

void BoardLaneTypes::PlayLaneCardPlaceFx(ClientGameZonePosition position) {
    VisualsOf(position).PlayCardPlaceFx();
}

void BoardLaneTypes::ShowLaneRefusal(ClientGameZonePosition position) {
    VisualsOf(position).ShowRefusal();
}
