/*
 * Measures how long the match log takes to translate and show a long history that arrives in one
 * message. A match played by chance supplies real history items, which are copied into a full game
 * state until there are enough turns. The timed loop then hands that same message to the
 * translator and flushes the log each time.
 */
#include <benchmark/benchmark.h>

#include "match/hud/log/GameHistoryLog.h"
#include "match/hud/log/LogMessageTranslator.h"
#include "tests/support/app/TestTable.h"

namespace {

// The first turns of a real match, told again and again until there are 60.
void LogOfSixtyTurns(benchmark::State& state) {
    constexpr int Turns = 60, OwnTurnsPlayed = 6;
    TestTable table;
    if (!table.Begin({.Deck = "random"}))
        return state.SkipWithError("The match does not begin");
    Ref<LogMessageTranslator> translator = SceneObject::FindAll<LogMessageTranslator>().at(0);
    CcgRpc::HistoryQueue played;
    translator->GetComponent<MatchNetworkClient>()->OnLogHistory.Add(
        [&](const auto& more) { played.MergeFrom(*more); });
    table.PlayToTurn(1);
    // Drops what was recorded on the way to the first turn, so that the copies repeat only what
    // follows.
    played.Clear();
    while (table.UntilAsked() && table.TurnCount() <= OwnTurnsPlayed)
        table.DecideByChance();

    auto message = std::make_shared<CcgRpc::HistoryQueue>();
    CcgRpc::HistoryItem& fullState = *message->add_queue();
    fullState.set_type(CcgRpc::FULL_GAME_STATE);
    CcgRpc::HistoryQueue& history = *fullState.mutable_full_game_state()->mutable_history_queue();
    // Whole copies are added, so the count may pass 60: with 11 turn starts in `played`, six
    // copies give 66. At least one turn start is needed for the loop to end.
    while (std::ranges::count(history.queue(), CcgRpc::EVENT_TURN_START, &CcgRpc::HistoryItem::type) < Turns)
        history.MergeFrom(played);

    for (auto _ : state) {
        translator->AddHistoryQueue(message);
        translator->GameHistoryLog->FlushLogDataQueue();
    }
    state.counters["history_items"] = history.queue_size();
    state.counters["items_shown"] = translator->GameHistoryLog->GetLogCount();
}

}  // namespace

BENCHMARK(LogOfSixtyTurns)->Iterations(20)->Unit(benchmark::kMillisecond);
