#include <numeric>

#include <benchmark/benchmark.h>

#include "bench/engine/ThreadTime.h"
#include "engine/Scenes.h"
#include "engine/content/Workers.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/TestTable.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"

namespace {

// Notes what each frame takes of the main thread, without the host and without drawing. Workers decode, as in the real
// client.
class TimedTable : public TestTable {
public:
    TimedTable() { Workers::UseThreads(); }

    std::vector<double> Frames;
    // Those under the loading screen, in which the board is built.
    std::vector<double> CoveredFrames;

private:
    void WorkBesideClient() override {
        const double time = ThreadMilliseconds() - _frameStart;
        if (Scenes::Active() == GameNetworkManager::MatchScene)
            (IsCovered() ? CoveredFrames : Frames).push_back(time);
        TestTable::WorkBesideClient();
        _frameStart = ThreadMilliseconds();
    }

    static bool IsCovered() {
        auto screen = LoadingScreenManager::Instance();
        return screen && screen->LoadingWin()->Object().IsActive();
    }

    double _frameStart = 0;
};

// On a busy machine any frame may look slow: only the figures of several runs together tell.
void WholeMatch(benchmark::State& state) {
    // The first is the ordinary match.
    constexpr const char* scenarios[] = {"", "first_lesson", "two_weathers"};
    std::vector<double> frames, covered;
    int32_t seed = 0;
    for (auto _ : state) {
        TimedTable table;
        const char* scenario = scenarios[static_cast<size_t>(seed) % std::size(scenarios)];
        if (!table.Begin({.Seed = ++seed, .Scenario = scenario, .Deck = "random"}) || !table.PlayToEnd())
            return state.SkipWithError("The match does not end");
        frames.insert(frames.end(), table.Frames.begin(), table.Frames.end());
        covered.insert(covered.end(), table.CoveredFrames.begin(), table.CoveredFrames.end());
    }
    std::ranges::sort(frames);
    state.counters["frames"] = static_cast<double>(frames.size());
    state.counters["mean_frame_ms"] = std::reduce(frames.begin(), frames.end()) / static_cast<double>(frames.size());
    state.counters["slowest_frame_ms"] = frames.back();
    state.counters["frames_over_8_ms"] = static_cast<double>(frames.end() - std::ranges::upper_bound(frames, 8.0));
    state.counters["slowest_under_loading_screen_ms"] = std::ranges::max(covered);
}

}  // namespace

BENCHMARK(WholeMatch)->Iterations(3)->Unit(benchmark::kSecond);
