#include <benchmark/benchmark.h>
#include <algorithm>

#include "bench/engine/ThreadTime.h"
#include "engine/content/Workers.h"
#include "tests/support/app/PackTable.h"

using enum PackOpenMode;

static void Measure(PackTable& game, std::vector<double>& frames, int count) {
    // As in a window: what is read and decoded keeps no frame waiting.
    Workers::UseThreads();
    for (int frame = 0; frame < count; frame++)
        frames.push_back(Milliseconds([&] { game.Step(); }));
}

// From the drop until all six cards have turned. No frame may take more than 16 ms.
static void PackBurstsAndCardsTurn(benchmark::State& state) {
    PackTable game({{"cardpack_legendary_core", 4}});
    game.Enter();
    std::vector<double> fastest;
    for (auto _ : state) {
        std::vector<double> frames;
        game.DragPack("cardpack_legendary_core", game.Target());
        Measure(game, frames, 180);
        for (const Ref<Card3D>& card : game.Cards()) {
            frames.push_back(Milliseconds([&] { game.PressAt(card); }));
            Measure(game, frames, 220);
        }
        game.ReachMode(PACK_SELECT_IDLE);
        KeepFastest(fastest, frames);
    }
    state.counters["longest frame, ms"] = std::ranges::max(fastest);
}
BENCHMARK(PackBurstsAndCardsTurn)->Iterations(3)->Unit(benchmark::kMillisecond);

// From the question to the first page of cards. The same limit holds.
static void HundredPacksAtOnce(benchmark::State& state) {
    PackTable game({{"cardpack_core", 100}});
    game.Enter();
    std::vector<double> fastest;
    for (auto _ : state) {
        std::vector<double> frames;
        game.Press("First/OpenThese");
        game.Press("_buttonConfirm");
        Measure(game, frames, 180);
        game.Press("_massOpenOkBtn");
        game.Owned().AddPackages("cardpack_core", 100);
        KeepFastest(fastest, frames);
    }
    state.counters["longest frame, ms"] = std::ranges::max(fastest);
}
BENCHMARK(HundredPacksAtOnce)->Iterations(3)->Unit(benchmark::kMillisecond);
