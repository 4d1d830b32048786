#pragma once

#include "config/cards/AttributeType.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/sequences/AnimationSequence.h"
#include "match/session/PlayerControllerType.h"

// What single items, the intro and a full state show of a player alike.
namespace PlayerSequences {

// ---- PlayerSequences.cpp ----

// Shows the attributes that the screen has, and ignores others.
void UpdatePlayerAttribute(BoardState& board, AttributeType type, int32_t value, PlayerControllerType side);
// Who watches the player. Those whom the local player doesn't want are sent away.
void ReceiveSpectators(const BoardState& board, const CcgRpc::HistoryPlayer& player);

// ---- PlayerSequencesData.cpp ----

// A scenario may give the local player another avatar, though not in place of one that a card gave them.
enum class ScenarioAvatar { Allowed, Ignored };

// Answers the path of the portrait.
std::string FillIntroPlayerData(MatchPlayerData& data, const CcgRpc::HistoryPlayerDescription& player,
                                const BoardState& board, ScenarioAvatar scenarioAvatar);
// Gives the data to the board when the portrait is loaded.
Routine BuildMatchPlayerData(CcgRpc::HistoryPlayerDescription player, Ref<BoardState> board,
                             ScenarioAvatar scenarioAvatar);
// Whether the first turn is the local player's. The item introduces both players.
bool IsLocalPlayerFirst(const CcgRpc::HistoryItem& introduction);
// Names and titles on the HUD, and the backs of the cards.
void ShowPlayerData(BoardState& board);

}  // namespace PlayerSequences
