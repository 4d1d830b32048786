#pragma once

#include "rules/history/HistoryLog.h"
#include "rules/host/CardTexts.h"
#include "rules/host/TurnState.h"
#include "rules/triggers/TriggerGameState.h"

ENUM(DecisionStatus, int32_t, Processing, Complete, EndPhase, Error);

// A stage of what a player has decided to do.
struct PlayerStep {
    SequenceData& Sequence() const { return *Turn.CurrentSequence; }
    // The history event of the whole decision.
    void StartEvent(const HistoryEvent& event) const;
    // The text of a played or used card takes the same way as the effects that answer events.
    void QueueCardText(const TriggeredEffect& text, ServerCard& card, EffectTriggerType type) const;
    // The next player may need a moment to see what has happened.
    void AddBonusMilliseconds(int32_t extraBonus) const { Turn.NextPlayerBonusMilliseconds += extraBonus; }

    TriggerGameState Match;
    // While somebody interrupts a turn, this may be another player than the one whose turn it is.
    PlayerState& Player;
    TurnState& Turn;
    CardTexts& Texts;
};
