#pragma once

#include <memory>

#include "base/Stopwatch.h"
#include "match/protocol/Messages.h"
#include "rules/state/CustomDisplayCard.h"
#include "rules/triggers/TriggerQueues.h"

ENUM(TurnPhase, int32_t, Mulligan, Start, PlayCards, Interrupt, End);
// What somebody is asked in the phase `Interrupt`. The state ends with the answer and what follows from it.
enum class TurnQuestion {
    None,
    // The first of the active effects lets the player choose.
    Choice,
    // To play a drawn card at once.
    Prophecy,
    // To play a discarded action again, at the price of a creature.
    Betray,
};
ENUM(SequenceType, int32_t, StartGame, StartTurn, Decision, CardInterrupt, EndTurn);

// A step of the match that may take several ticks.
struct SequenceData {
    // Each kind of step names its stages, in order; what a stage sets off is resolved before the next one.
    template <class Names>
    Names StageAs() const {
        return static_cast<Names>(Stage);
    }
    bool IsAtFirstStage() const { return Stage == 0; }

    int32_t Stage = 0;
    std::shared_ptr<const CcgRpc::Decision> PlayerDecision;
    SequenceType Type = SequenceType::StartGame;
    ::CardInterruptContext CardInterruptContext;
    // The history event of the step is open.
    bool EventStarted = false;

    // The card that is played, used or attacks, and where it was played from.
    ServerCard* PlayedCard = nullptr;
    GameZoneType PlayedFrom = GameZoneType();
    // What it cost there: some cards cost less in the hand.
    int32_t PlayedCost = 0;
    ServerCard* TargetCard = nullptr;
    // Has the place of a creature that was given up, and waits for its summon until that death is answered.
    const ServerCard* Newcomer = nullptr;
    // The card has come, but its exalt is yet to be offered.
    bool AwaitsExalt = false;
};

// One entry of the stack that says who acts. The bottom one is the turn; those above it give the decision to a player
// for a nested step, with queues and a clock of their own.
struct TurnState {
    // Seats.
    int32_t ActivePlayerIndex = 0;
    int32_t TurnPlayerIndex = 0;
    TurnPhase Phase = TurnPhase::Start;
    TurnQuestion Question = TurnQuestion::None;
    std::unique_ptr<SequenceData> CurrentSequence;
    // Offered and not yet answered.
    std::shared_ptr<CcgRpc::CardCommandItem> CurrentCommandItem;
    // The answer to what the first of the active effects asks.
    std::shared_ptr<const CcgRpc::Decision> TriggerDecision;
    TriggerQueues EffectTriggerQueues;
    std::vector<CustomDisplayCard> CustomUICards;
    // The discarded action, until a creature has been given up for it.
    ServerCard* BetrayedCard = nullptr;

    // Shared by nested states of one player.
    std::shared_ptr<Stopwatch> TurnTimerStopwatch = std::make_shared<Stopwatch>();
    int32_t BaseMillisecondsAllowed = 0;
    int32_t TotalTurnMillisecondsAllowed = 0;
    int32_t BonusMillisecondsLeft = 0;
    // The reading of the stopwatch from which the bonus counts down.
    int32_t BonusMillisecondsStartTime = 0;
    int32_t NextPlayerBonusMilliseconds = 0;
    bool TimeWarningSent = false;
    bool ForceTimeUpdate = false;
};
