/*
 * Looks up the command state of a card in a list, and narrows a command's lanes and flags.
 */
#include "match/protocol/CardCommand.h"

#include "match/protocol/PlayerService.pb.h"

const CcgRpc::CardCommandState* CardCommandStateUtilities::FindCardCommandState(
    const google::protobuf::RepeatedPtrField<CcgRpc::CardCommandState>& commands, int32_t cardNetUid) {
    // An unset id reads as 0 in protobuf, so a search for 0 would match the first command without
    // an override.
    if (cardNetUid == 0)
        return nullptr;
    for (const auto& command : commands) {
        if (command.card_net_uid() == cardNetUid || command.source_override_net_uid() == cardNetUid)
            return &command;
    }
    return nullptr;
}

google::protobuf::RepeatedField<int32_t> CardCommandStateUtilities::FindLanesToAimAt(
    const CcgRpc::CardCommandState& command) {
    google::protobuf::RepeatedField<int32_t> lanes;
    for (int32_t lane : command.lane_targets()) {
        if (lane < CcgRpc::TOTAL_LANES)
            lanes.Add(lane);
    }
    return lanes;
}

int32_t CardCommandStateUtilities::LogicalAnd(const CcgRpc::CardCommandState* command, CardCommand mask) {
    // Gives the shared bits, not a yes: of PlayToLane | Attack, a command with only Attack returns
    // 65536.
    return command ? command->valid_card_command_mask() & static_cast<int32_t>(mask) : 0;
}
