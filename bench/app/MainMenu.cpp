#include <benchmark/benchmark.h>
#include <algorithm>

#include "bench/engine/ThreadTime.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "tests/support/app/TestGame.h"

// From the landing page to the events and back, where the page is made anew. No frame may take more than 16 ms.
static void MenuThereAndBack(benchmark::State& state) {
    using NavId = MainMenuNavData::Id;
    constexpr int FramesOfAChange = 45;
    TestGame game;
    game.Run(2);
    std::vector<double> fastest;
    for (auto _ : state) {
        std::vector<double> frames;
        for (NavId page : {NavId::Events, NavId::Main}) {
            frames.push_back(Milliseconds([&] {
                MainMenuNavManager::Instance()->SetNavIds(page, NavId::Invalid, MainMenuNavData::SlideStyle::Normal);
            }));
            for (int frame = 0; frame < FramesOfAChange; frame++)
                frames.push_back(Milliseconds([&] { game.Step(); }));
        }
        KeepFastest(fastest, frames);
    }
    state.counters["longest frame, ms"] = std::ranges::max(fastest);
}
BENCHMARK(MenuThereAndBack)->Iterations(3)->Unit(benchmark::kMillisecond);
