/*
 * Drives a match from the gathering of its players through the opening hand and the main loop to
 * the result. ExecuteGamePhase acts by the current phase; during play it repeats single steps
 * until the top turn state waits for a player, takes one decision and runs on to the next
 * question. A step works off waiting effects first, then moves the sequence on by a stage, and
 * only then continues the turn. Failed steps are dropped and counted, and too many in a row end
 * the match. A decided board, a concession and repeated failure all lead to EndGame, which takes
 * effect once.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/host/Simulation.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/triggers/MatchResult.h"
#include "rules/triggers/ServerEffectUtilities.h"

using enum HistoryLog::FullGameStateSendRule;
using ServerEffectUtilities::TriggerEffectEvent;

// More than this without a decision is an endless loop of effects.
static constexpr int32_t MaxStepsWithoutDecision = 5000;
// A match that fails so often in a row can't go on.
static constexpr int32_t MaxFailuresWithoutDecision = 20;

// ---- Phases ----

void Simulation::ExecuteGamePhase() {
    switch (_gameState.GamePhase) {
        case GamePhase::GatherPlayers:
            // Nothing happens until everybody is there; the next call asks again.
            if (!Connections.AreAllPlayersConnected())
                break;
            BeginMatch();
            // Goes straight on, so that the first steps of the match run in the same call.
            [[fallthrough]];
        case GamePhase::Start:
        case GamePhase::MainLoop:
            PlayOn();
            break;
        case GamePhase::Mulligan:
            ProcessMulligan();
            break;
        case GamePhase::Results:
            WriteReplaysOnce();
    }
}

// Pushes a state with the StartGame sequence and runs nothing itself. PlayOn works through the
// sequence, and ContinueTurn then calls FinishStart because the phase is still Start.
void Simulation::BeginMatch() {
    if (OnMatchStart)
        OnMatchStart(_matchMode, _matchType);
    _gameState.GamePhase = GamePhase::Start;
    HasBegun = true;
    // Set without a message to the clients, because nobody has the turn yet.
    _playerInControl = Players.front();
    TurnState start;
    start.CurrentSequence = std::make_unique<SequenceData>();
    start.CurrentSequence->Type = SequenceType::StartGame;
    PushTurnState(std::move(start));
}

// Removes the state that BeginMatch pushed. Both ways on put another in its place, which the later
// steps need, as they use the top state without a check.
void Simulation::FinishStart() {
    PopTurnState();
    if (_gameProperties->MulliganDisabled)
        return BeginMainLoop();
    // The choice of the opening hand has a clock of its own, which belongs to a turn state.
    TurnState mulligan;
    mulligan.Phase = TurnPhase::Mulligan;
    PushTurnState(std::move(mulligan));
    StartMulligan();
}

void Simulation::BeginMainLoop() {
    _gameState.GamePhase = GamePhase::MainLoop;
    // What was last sent still offers the opening hand, which is no longer up for choice.
    for (PlayerState* player : Players)
        player->LastSentCommandItem.reset();
    _playerInControl = nullptr;
    AddFirstMainLoopTurnState();
    // Makes the first step recalculate the auras and look for deaths.
    _isBoardSettled = false;
    // Else who comes back before the next step would see the opening hand first and then how it came about.
    SendUnsentHistory(Exclude);
}

// Stops after each answer of a player, so that the clients get their messages between the steps.
void Simulation::PlayOn() {
    const GamePhase phase = _gameState.GamePhase;
    RunUntilQuestion(phase);
    // A step may have ended the match or begun the mulligan. A decision must not be taken here
    // then, as the new phase has its own way to handle it.
    if (_gameState.GamePhase != phase)
        return;
    // If no decision has arrived, the top state still waits and the second run stops at once.
    Guarded([&] { TakeDecision(); });
    RunUntilQuestion(phase);
}

// The phase is checked before the top state, so the loop ends as soon as a step changes it. Steps
// count from 1, so effects are dropped at step 5000, 10000 and so on, not at the very first.
void Simulation::RunUntilQuestion(GamePhase phase) {
    for (int32_t steps = 1; _gameState.GamePhase == phase && !IsWaitingOnPlayerDecision(*GetTopTurnState()); steps++) {
        if (steps % MaxStepsWithoutDecision == 0)
            DropEndlessEffects();
        else
            Guarded([&] { Advance(); });
    }
}

// Runs one step and keeps a failure from ending the whole match. Nothing is rolled back: what the
// step changed before it threw stays changed. Only the events it opened are closed, and the board
// is marked for another look.
bool Simulation::Guarded(FunctionRef<void()> step) {
    const int32_t openEvents = HistoryLog.OpenEventCount();
    try {
        step();
        return true;
    } catch (const std::exception& failure) {
        Log::Error(Format("A step of the match failed and is dropped: {0}", failure.what()));
    }
    // If 2 events were open before and 4 at the failure, two are closed. If the step closed more
    // than it opened, nothing is done.
    while (HistoryLog.OpenEventCount() > openEvents)
        HistoryLog.EndEvent();
    _isBoardSettled = false;
    CountFailure();
    return false;
}

// The first 20 failures are tolerated and number 21 ends the match. TakeDecision sets the count
// back to zero, so only failures since the last answer add up.
void Simulation::CountFailure() {
    if (++_failuresSinceDecision <= MaxFailuresWithoutDecision || IsGameOver())
        return;
    Log::Error("The match can't go on and ends in a draw");
    // With both sides marked as losers, EndGame names neither a winner nor a loser.
    EndGame({.firstLost = true, .secondLost = true});
    SendSequenceHistoryToClients(Exclude);
}

void Simulation::DropEndlessEffects() {
    Log::Error("Effects follow each other without end and are dropped");
    // A choice is nothing without the effect that asks.
    if (GetTopTurnState()->Question == TurnQuestion::Choice)
        PopTurnState();
    // Empties the state that is on top after the choice is gone. Its sequence stays and goes on
    // with the next step.
    GetTopTurnState()->EffectTriggerQueues = {};
    // Unlike after a failed step, the board counts as settled, so that it doesn't start the same
    // chain again at once.
    _isBoardSettled = true;
    CountFailure();
}

// One step of the match, by priority: the result, an open choice, waiting effects, the sequence,
// the turn. Each step ends the call, because it may have pushed or popped a state and left the
// reference to the top one stale.
void Simulation::Advance() {
    if (EndWhenDecided())
        return;
    TurnState& state = *GetTopTurnState();
    if (state.Question == TurnQuestion::Choice)
        return ContinueChoice(state);
    if (ResolveWithinEvent(state))
        return;
    if (state.CurrentSequence)
        ProcessSequence(state);
    else
        ContinueTurn(state);
}

void Simulation::TakeDecision() {
    TurnState& state = *GetTopTurnState();
    if (std::shared_ptr<const CcgRpc::Decision> decision = GetPlayerDecision(state)) {
        // Reset before the decision is carried out, so a failure that it causes counts as the
        // first of a new row.
        _failuresSinceDecision = 0;
        SelectDecision(state, std::move(decision));
    }
}

// To be called when nothing is left to do in this state.
void Simulation::ContinueTurn(TurnState& state) {
    // Comes before the check of the game phase, so that an interrupt during the start is finished
    // as an interrupt and doesn't end the start.
    if (state.Phase == TurnPhase::Interrupt)
        return ContinueInterrupt(state);
    if (_gameState.GamePhase == GamePhase::Start)
        return FinishStart();
    if (state.Phase == TurnPhase::End)
        return BeginNextTurn();
    // Reached again after each play, once its effects and its sequence are done, so the commands
    // offered fit the present board.
    state.Phase = TurnPhase::PlayCards;
    PlayerState& player = *CurrentPlayer;
    WakeFirstCreatures(player);
    OfferCommands(state, CardCatalog->GenerateCardCommandItem(player, Players));
}

// ---- The mulligan ----

void Simulation::StartMulligan() {
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_MULLIGAN_START});
    // The change of phase also stops RunUntilQuestion, which has led here.
    _gameState.GamePhase = GamePhase::Mulligan;
    for (PlayerState* player : Players) {
        auto item = std::make_shared<CcgRpc::CardCommandItem>(CardCatalog->GenerateMulliganCardCommandItem(*player));
        AddCurrentCardCommandItemToHistoryLog(player->NetId, *item);
        player->LastSentCommandItem = std::move(item);
    }
    // A second loop, so that both players have their offer on record before anybody decides.
    for (const PlayerState* player : Players) {
        _gameState.Mulligan.Ask(*player);
        if (!player->IsHuman && !_disableAiDecisions)
            _gameState.Mulligan.DecideFor(*player, *CardCatalog);
    }
    HistoryLog.EndEvent();
    SendSequenceHistoryToClients(Exclude);
}

// Called again and again until both hands are decided. Answers that have arrived are taken before
// the clock is checked, so a commit that is already there beats the timeout. No cards are
// exchanged until both are done.
void Simulation::ProcessMulligan() {
    for (size_t seat = 0; seat < Players.size(); seat++)
        TakeMulliganDecisions(seat);
    if (IsTimeUp(*GetTopTurnState()))
        _gameState.Mulligan.TimeOut();
    if (!IsAllPlayerMulliganDecisionsMade())
        return;
    for (PlayerState* player : Players)
        Guarded([&] { ExecuteMulliganDecision(*player); });
    // A failed exchange may have been one too many and ended the match. Going on would overwrite
    // the Results phase with the main loop.
    if (IsGameOver())
        return;
    PopTurnState();
    BeginMainLoop();
}

void Simulation::TakeMulliganDecisions(size_t seat) {
    const PlayerState& player = *Players[seat];
    // The flag is cleared as it is read, so one request gives one decision.
    if (std::exchange(_giveAiDecision[seat], false))
        _gameState.Mulligan.DecideFor(player, *CardCatalog);
    // Takes everything that has arrived, in order. Decisions of another type are dropped with a
    // warning and don't hold up those behind them.
    while (std::shared_ptr<CcgRpc::Decision> decision = Connections.PlayerServiceClients[seat]->PopNextDecision()) {
        const bool isFinal = decision->type() == CcgRpc::MULLIGAN_COMMIT;
        if (!isFinal && decision->type() != CcgRpc::MULLIGAN) {
            Log::Warning(player.Name + " wants to play during the mulligan");
            continue;
        }
        ReportMulliganDecision(player,
                               {isFinal ? MulliganAction::Commit : MulliganAction::Mulligan,
                                {decision->discard_card_net_uids().begin(), decision->discard_card_net_uids().end()}});
    }
}

// ---- Sequences ----

void Simulation::ProcessSequence(TurnState& turnState) {
    // Remembered because a stage may set EventStarted and then throw. Guarded has closed that
    // event by then, and FailSequence would close one too many.
    const bool hadEvent = turnState.CurrentSequence->EventStarted;
    // Stays Error if the stage throws, so that a failure ends the sequence like a reported error.
    SequenceStatus status = SequenceStatus::Error;
    // A stage that fails has lost the event that it opened, and the end of a match closes all of them.
    if (!Guarded([&] { status = RunStage(turnState); }))
        turnState.CurrentSequence->EventStarted = hadEvent && !IsGameOver();
    if (status == SequenceStatus::Error)
        return FailSequence(turnState);
    // The last stage of a sequence leaves the board alone.
    if (status == SequenceStatus::Processing) {
        // Whatever the stage did is followed by auras, deaths and effects before the next stage
        // runs.
        _isBoardSettled = false;
        turnState.CurrentSequence->Stage++;
        return;
    }
    // Without a sequence the next steps go on to ContinueTurn once the effects are done.
    std::unique_ptr<SequenceData> done = std::move(turnState.CurrentSequence);
    if (done->EventStarted)
        HistoryLog.EndEvent();
}

Simulation::SequenceStatus Simulation::RunStage(TurnState& turnState) {
    switch (turnState.CurrentSequence->Type) {
        case SequenceType::StartGame:
            return ProcessStartGame(turnState);
        case SequenceType::StartTurn:
            return ProcessStartTurn(turnState);
        case SequenceType::Decision:
            return ProcessDecisionSequence(turnState);
        case SequenceType::CardInterrupt:
            return ProcessCardInterrupt(turnState);
        case SequenceType::EndTurn:
            return ProcessEndTurn(turnState);
    }
    return SequenceStatus::Error;
}

// Drops the sequence, closes its event and takes back the play that it came from. The turn state
// stays, so the player can go on.
void Simulation::FailSequence(TurnState& turnState) {
    const std::unique_ptr<SequenceData> failed = std::move(turnState.CurrentSequence);
    Log::Error(Format("Sequence Error: {0} - {1}", failed->Type, failed->Stage) +
               (CurrentPlayer ? " player " + CurrentPlayer->Name : ""));
    if (failed->EventStarted)
        HistoryLog.EndEvent();
    if (failed->PlayerDecision)
        TakeBackPlay(turnState, *failed->PlayerDecision);
}

Simulation::SequenceStatus Simulation::ProcessDecisionSequence(TurnState& turnState) {
    // A reference of its own, because the sequence may get a new PlayerDecision while this one is
    // carried out.
    const std::shared_ptr<const CcgRpc::Decision> decision = turnState.CurrentSequence->PlayerDecision;
    switch (ProcessDecision(turnState, *decision)) {
        case DecisionStatus::Processing:
            return SequenceStatus::Processing;
        case DecisionStatus::Complete:
            return SequenceStatus::Complete;
        case DecisionStatus::Error:
            return SequenceStatus::Error;
        case DecisionStatus::EndPhase:
            break;
    }
    // The same sequence becomes the end of the turn and runs its stage 0 at once. If that returns
    // Processing, ProcessSequence moves on to stage 1.
    turnState.CurrentSequence->Type = SequenceType::EndTurn;
    turnState.CurrentSequence->Stage = 0;
    return ProcessEndTurn(turnState);
}

// ---- The result ----

bool Simulation::EndWhenDecided() {
    const TriggerGameState gameState = MakeTriggerGameState();
    // Both players are checked before anything else happens, so two avatars that fall together
    // make a draw. What the last blow sets off afterwards isn't judged again.
    const Losers losers{.firstLost = MatchResult::HasLost(gameState, *Players[0]),
                        .secondLost = MatchResult::HasLost(gameState, *Players[1])};
    if (!losers.firstLost && !losers.secondLost)
        return false;
    // Guarded, so that a failure in here doesn't keep the match from ending.
    Guarded([&] { FinishLastBlow(); });
    EndGame(losers);
    SendSequenceHistoryToClients(Exclude);
    return true;
}

// Whoever died of the last blow leaves the board, and quests hear of everything that it has set off, though no effect
// runs any more.
void Simulation::FinishLastBlow() {
    const bool isOnItsOwn = HistoryLog.OpenEventCount() == 0;
    if (isOnItsOwn)
        HistoryLog.StartEvent({.Type = CcgRpc::EVENT_TRIGGER});
    ProcessDiscards();
    auto count = [&](const auto& waiting) {
        for (const TriggerContext& context : waiting) {
            // Only direct triggers run, and without a decision, since nobody is asked any more.
            if (ServerEffectUtilities::IsDirectTrigger(context.TriggerEvent.Type))
                ServerEffectUtilities::TestAndExecuteTriggeredEffectFromQueue(MakeTriggerGameState(), context, nullptr);
        }
    };
    for (const std::unique_ptr<TurnState>& state : _turnStateStack) {
        // Taken out before the loop, because a trigger may queue new effects. Those land in the
        // emptied queues and aren't run here.
        const TriggerQueues queues = std::exchange(state->EffectTriggerQueues, {});
        count(queues.Active);
        count(queues.Pending);
        count(queues.After);
    }
    if (isOnItsOwn)
        HistoryLog.EndEvent();
}

// The first call decides and later ones return at once, so a concession after the end changes
// nothing.
void Simulation::EndGame(Losers losers) {
    if (IsGameOver())
        return;
    if (!HasBegun) {
        for (const std::shared_ptr<PlayerServiceClient>& client : Connections.PlayerServiceClients)
            TellNobodyCame(*client);
    }
    CallMatchEndCallback();
    _gameState.GamePhase = GamePhase::Results;
    _gameCompletionStopwatch.Restart();
    // If only the first player has lost, isFirstWinner is false, so Players[1] wins and Players[0]
    // loses. In a draw both ids keep the values they had.
    if (!(losers.firstLost && losers.secondLost)) {
        const bool isFirstWinner = losers.secondLost;
        WinnerId = Players[isFirstWinner ? 0 : 1]->NetId;
        LoserId = Players[isFirstWinner ? 1 : 0]->NetId;
    }
    // Needs the winner and the loser, so it comes after they are set.
    CountResult();
    _gameLengthStopwatch.Stop();
    GameLengthMilliseconds = static_cast<int32_t>(_gameLengthStopwatch.ElapsedMilliseconds());

    // The match is over, so open questions need no answer.
    if (TurnState* top = GetTopTurnState())
        top->CurrentCommandItem.reset();
    for (PlayerState* player : Players)
        player->LastSentCommandItem.reset();
    // Closes the events of whatever step is still running, so that the end stands on its own.
    // ProcessSequence allows for this when a stage has failed.
    HistoryLog.TryEndAllEvents();
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_GAME_END, .ActingPlayer = WinnerId});
    HistoryLog.EndEvent();
}

void Simulation::CountResult() {
    for (PlayerState* player : Players) {
        auto count = [&](QuestGoalType goal) {
            ActiveQuestUtilities::ExecuteDeckQuestEvent(goal, MakeTriggerGameState(), *player, _matchMode, _matchType);
        };
        if (WinnerId.IsValid() && player->NetId == WinnerId)
            count(QuestGoalType::WinGame);
        // Counts for both players, and in a draw too.
        count(QuestGoalType::PlayGame);
    }
    if (!LoserId.IsValid())
        return;
    // Adds up how often the loser played each card, whoever owns it. A card played twice counts
    // twice.
    LoserCardsPlayed = 0;
    for (const ServerCard* card : CardCatalog->GatherDynamicCardList())
        LoserCardsPlayed += card->QueryGameJournalCount(LoserId, CardJournal::Played);
}

// ---- Interrupts ----

void Simulation::OnInterrupt(const CcgRpc::Interrupt& interrupt, PlayerUniqueId playerId) {
    switch (interrupt.type()) {
        case CcgRpc::CONCEDE: {
            ConcededGame = true;
            // A sender who is neither of the two players ends nothing. If the second player
            // concedes, isFirst is false and secondLost becomes true.
            const bool isFirst = Players[0]->NetId == playerId;
            if (!isFirst && Players[1]->NetId != playerId)
                return;
            EndGame({.firstLost = isFirst, .secondLost = !isFirst});
            return SendSequenceHistoryToClients(Exclude);
        }
        case CcgRpc::KICK_SPECTATORS:
            return KickSpectators(interrupt, playerId);
        case CcgRpc::CONTROL_STARTED:
            return SetBonusTimeCompleted(playerId, interrupt.command_uid());
        case CcgRpc::INVALID_INTERRUPT_TYPE:
            return Log::Warning("Invalid interrupt type");
        default:
            Log::Warning(Format("Unknown interrupt type {0}", static_cast<int32_t>(interrupt.type())));
    }
}

void Simulation::KickSpectators(const CcgRpc::Interrupt& interrupt, PlayerUniqueId playerId) {
    // Only a player of this match can do this; for other ids nothing happens. The list is made
    // anew after the kick, so that it shows who is left.
    if (PlayerState* player = MakeTriggerGameState().FindPlayer(playerId)) {
        Connections.KickSpectators(interrupt, *player);
        ListSpectators();
    }
}
