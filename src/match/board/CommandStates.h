#pragma once

#include <algorithm>

#include "config/match/MatchIds.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"

// Questions about what the host offers.

using CommandStates = google::protobuf::RepeatedPtrField<CcgRpc::CardCommandState>;
using CardUids = google::protobuf::RepeatedField<int32_t>;

// Any of the flags.
inline bool Has(const CcgRpc::CardCommandState& state, CardCommand commands) {
    return CardCommandStateUtilities::LogicalAnd(&state, commands) != 0;
}
inline bool AnyHas(const CommandStates& states, CardCommand commands) {
    return std::ranges::any_of(states, [&](const auto& state) { return Has(state, commands); });
}

inline bool HasMainPhaseCommands(const CommandStates& states) {
    return AnyHas(states, CardCommand::EndTurn);
}

// The host asks a question by offering nothing else. None when there are more or fewer.
inline const CcgRpc::CardCommandState* OnlyCommand(const CommandStates& states) {
    return states.size() == 1 ? &states[0] : nullptr;
}

// The card from which the player sees the command come.
inline CardNetUid ShownSourceOf(const CcgRpc::CardCommandState& state) {
    return CardNetUid(state.source_override_net_uid() != 0 ? state.source_override_net_uid() : state.card_net_uid());
}

template <class Uids>
bool Includes(const Uids& cards, CardNetUid card) {
    return std::ranges::find(cards, card.Id) != cards.end();
}
inline bool TargetsLane(const CcgRpc::CardCommandState& state, CcgRpc::BoardLaneTarget lane) {
    return lane != CcgRpc::NONE && std::ranges::find(state.lane_targets(), lane) != state.lane_targets().end();
}
