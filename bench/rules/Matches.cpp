/*
 * Plays whole matches without a client, one in each iteration, and reports how many matches and
 * decisions fit into a second. Both sides are of the same player type, which is what the two
 * registered variants differ in. Match seeds count up from 1 in each run.
 */
#include <sys/resource.h>

#include <benchmark/benchmark.h>

#include "base/Log.h"
#include "base/Stopwatch.h"
#include "tests/support/rules/ContentMatch.h"

// Counted for the first player; a match that goes beyond it ends the benchmark with an error
// instead of running on.
static constexpr int32_t MostTurns = 200;

static void PlayMatches(benchmark::State& state, PlayerType type) {
    Log::SetConsole(false);
    // The content is set up only if no earlier run in this process has done it.
    if (!GameManager::Instance().Config)
        GameManager::Instance().InitializeForSim();
    int32_t seed = 0;
    int64_t decisions = 0;
    double slowest = 0;
    const Stopwatch time = Stopwatch::StartNew();
    for (auto _ : state) {
        ContentMatch played(++seed, {type}, {type});
        while (!played.Match.IsGameOver()) {
            const Stopwatch step = Stopwatch::StartNew();
            played.Step();
            slowest = std::max(slowest, step.ElapsedSeconds());
            if (played.Match.Players[0]->QueryAttribute(AttributeType::TurnCount).Value > MostTurns)
                return state.SkipWithError(("Match " + std::to_string(seed) + " does not end").c_str());
        }
        decisions += played.DecisionCount;
    }
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    state.counters["matches_a_second"] = static_cast<double>(state.iterations()) / time.ElapsedSeconds();
    state.counters["decisions_a_second"] = static_cast<double>(decisions) / time.ElapsedSeconds();
    state.counters["slowest_step_ms"] = slowest * 1000;
    // Linux gives this in KiB. It is the peak of the whole process, so a later benchmark cannot
    // show less than an earlier one.
    state.counters["peak_memory_mb"] = static_cast<double>(usage.ru_maxrss) / 1024;
}

BENCHMARK_CAPTURE(PlayMatches, ComputerPlayers, PlayerType::AiOpponent)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PlayMatches, RandomDecisions, PlayerType::Normal)->Unit(benchmark::kMillisecond);
