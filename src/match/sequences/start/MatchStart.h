#pragma once

#include <vector>

#include "config/match/CardLaneType.h"
#include "config/match/MatchIntroModalData.h"
#include "match/sequences/AnimationSequence.h"

// What the intro, the mulligan, a full state and the end of a match have in common.
namespace MatchStart {

// ---- MatchStart.cpp ----

// Waits for the mat, and lets the loading screen go.
Routine ShowPlaymat();
// Only in scenarios that are a memory.
void FadeMemoryHaze(const BoardState& board, bool isIn);

// ---- Mulligan.cpp ----

// The HUD loads the mulligan's controller; afterwards it is there, or never will be.
Routine WaitForMulliganController(Ref<BoardState> board);
// The hand takes its cards over, and emotes are allowed.
void EndMulliganPhase(BoardState& board);

// ---- MatchStartRules.cpp ----

struct SpecialLane {
    CardLaneType LaneType;
    bool IsOnLeftSide;
};

// What a player has to be told before the match; none when it has only the usual rules.
Ptr<MatchIntroModalData> FindRules(const BoardState& board, const std::vector<SpecialLane>& lanes);
// Lane types that the arena counts as special, the left ones first.
std::vector<SpecialLane> FindSpecialLanes(const CcgRpc::HistoryItem& intro);
// Ends when the player has confirmed the dialog, or when there is none.
Routine ExplainRules(Ref<BoardState> board, CcgRpc::HistoryItem intro);
// The arena's announcer greets the players.
void AnnouncePlayers();

}  // namespace MatchStart
