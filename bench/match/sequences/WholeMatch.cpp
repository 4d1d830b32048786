#include <numeric>

#include <benchmark/benchmark.h>

#include "bench/engine/ThreadTime.h"
#include "engine/Scenes.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/TestTable.h"

namespace {

// Notes what each frame takes of the main thread, without the host and without drawing.
class TimedTable : public TestTable {
public:
    std::vector<double> Frames;

private:
    void WorkBesideClient() override {
        // The loading screen covers the frames before and after.
        const double time = ThreadMilliseconds() - _frameStart;
        if (Scenes::Active() == GameNetworkManager::MatchScene && Board().RejoinState.DidBoardLayoutInit)
            Frames.push_back(time);
        TestTable::WorkBesideClient();
        _frameStart = ThreadMilliseconds();
    }

    double _frameStart = 0;
};

void WholeMatch(benchmark::State& state) {
    std::vector<double> frames;
    int32_t seed = 0;
    for (auto _ : state) {
        TimedTable table;
        if (!table.Begin({.Seed = ++seed, .Deck = "random"}) || !table.PlayToEnd())
            return state.SkipWithError("The match does not end");
        frames.insert(frames.end(), table.Frames.begin(), table.Frames.end());
    }
    std::ranges::sort(frames);
    state.counters["frames"] = static_cast<double>(frames.size());
    state.counters["mean_frame_ms"] = std::reduce(frames.begin(), frames.end()) / static_cast<double>(frames.size());
    state.counters["slowest_frame_ms"] = frames.back();
    state.counters["frames_over_8_ms"] = static_cast<double>(frames.end() - std::ranges::upper_bound(frames, 8.0));
}

}  // namespace

BENCHMARK(WholeMatch)->Iterations(3)->Unit(benchmark::kSecond);
