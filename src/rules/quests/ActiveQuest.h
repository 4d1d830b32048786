#pragma once

#include "config/match/MatchIds.h"
#include "config/modes/Quest.h"

// A quest of one player during a match.
class ActiveQuest {
public:
    PlayerUniqueId Owner;
    Ptr<::Quest> Quest;
    // On the clock of the player's `DeckModifiedTime`.
    int32_t CreatedTime = 0;
    int32_t QuestBackendIndex = 0;

    int32_t GetValueAddedDuringMatch() const { return _valueAddedDuringMatch; }
    void IncrementValue(int32_t increment) { _valueAddedDuringMatch += increment; }

private:
    int32_t _valueAddedDuringMatch = 0;
};
