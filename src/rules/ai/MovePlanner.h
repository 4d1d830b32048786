#pragma once

#include <optional>

#include "match/protocol/PlayerService.pb.h"
#include "rules/ai/AiView.h"

// A card to play or to use, and how.
struct AiMove {
    // Complete but for the list that it answers.
    CcgRpc::Decision Decision;
    float Worth = 0;
    int32_t Cost = 0;
    // Lower goes first.
    float Order = 0;
};

struct AiTarget {
    // One of the two.
    int32_t CardUid = 0;
    CcgRpc::BoardLaneTarget Lane = CcgRpc::NONE;
    float Worth = 0;
};

// Finds out what to play, where and at whom.
namespace MovePlanner {

// The best of what the list offers, even if all of it is bad. None without an offer that content allows.
std::optional<AiTarget> FindBestTarget(const AiView& view, ServerCard& source, const FullAiWeight& weight,
                                       const AiTargetRules& rules,
                                       const google::protobuf::RepeatedField<int32_t>& cardUids,
                                       const google::protobuf::RepeatedField<int>& lanes);
// The best way to play or use the card of the command, if there is one that does some good.
std::optional<AiMove> FindBestUse(const AiView& view, const CcgRpc::CardCommandState& command);
// The next move of those that make the most of the magica.
std::optional<AiMove> FindNext(const AiView& view);

}  // namespace MovePlanner
