#pragma once

#include <cstdint>

#include "config/modes/ArenaVOData.h"

// The announcer of the arenas comments on what happens there, one line at a time. What he may say is content; for an
// event without a line he keeps quiet.
class ArenaVOManager {
public:
    // Events that are about a class, rank, lane or scenario have functions of their own below.
    static void OnEventTriggered(ArenaAudioTriggerType triggerType);
    // Hashes are the ids of the class and of the scenario.
    static void OnArenaClassInspected(int32_t arenaClassHash);
    static void OnFirstMatchBeginVersusRank(int32_t rankValue);
    static void OnArenaRankUpgrade(int32_t newRankValue);
    static void OnMatchIntroSpecialLane(CardLaneType laneType);
    static void OnMatchIntroSpecialScenario(int32_t scenarioHash);
    static void OnMatchIntroBoss(int32_t bossScenarioHash);

    // Whether he has something to say in the intro.
    static bool AudioDataExistsForSpecialScenario(int32_t scenarioHash);
    static bool AudioDataExistsForBossScenario(int32_t scenarioHash);
    static bool AudioDataExistsForLaneType(CardLaneType laneType);

    // May stay true after the end of a line; who waits for it gives up after a while.
    static bool IsAudioPlaying();
    static void StopCurrentAudio();
};
