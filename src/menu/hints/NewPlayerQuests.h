#pragma once

#include <cstdint>

// The quests that lead a new player through the game, by the hashes of their types.
namespace NewPlayerQuests {

inline constexpr int32_t CompleteAct1 = 1602341736;
inline constexpr int32_t CompleteAct2 = 1557855573;
inline constexpr int32_t CompleteAct3 = 1696651308;
inline constexpr int32_t SoloArena = 987417169;
inline constexpr int32_t PlayMode = -1494800983;
inline constexpr int32_t SoulSummon = -541632398;
inline constexpr int32_t NewDeck = -1937386372;
inline constexpr int32_t PlayWithNewDeck = -538984374;

inline constexpr int32_t All[] = {CompleteAct1, CompleteAct2, CompleteAct3, PlayWithNewDeck,
                                  SoloArena,    PlayMode,     NewDeck,      SoulSummon};

bool IsNPEQuest(int32_t questHash);

// --- Some are announced after rewards, each once ---

bool HasSeenAllOnboardingQuests();
// 0 for none.
int32_t GetNewQuestToShow();
void OnNewQuestSeen(int32_t questId);

}  // namespace NewPlayerQuests
