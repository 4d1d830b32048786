#include <benchmark/benchmark.h>

#include "bench/engine/ThreadTime.h"
#include "engine/GameTime.h"
#include "engine/content/Workers.h"
#include "tests/support/app/TestGame.h"

// From the press on Play to the board's first frame. The client may add one second to the waits that are meant.
static void PlayUntilTheBoard(benchmark::State& state) {
    // The wait, the reveal, the loading screen, the window going, the blackout, the music fading.
    constexpr double MeantSeconds = 2 + 2 + 0.5 + 0.3 + 0.3 + 1;
    for (auto _ : state) {
        TestGame game;
        // As in a window: what is read and decoded keeps no frame waiting.
        Workers::UseThreads();
        for (const char* name : {"_soloBtn", "Practice", "_difficultyItemNovice", "PlayWins/_playBtn"})
            game.Press(name);
        const double start = GameTime::RealSinceStart();
        double longestFrame = 0;
        while (!game.Find("[GameBoard]") && GameTime::RealSinceStart() - start < TestGame::Patience)
            longestFrame = std::max(longestFrame, Milliseconds([&] { game.Step(); }));
        state.counters["added waits, s"] = GameTime::RealSinceStart() - start - MeantSeconds;
        state.counters["longest frame, ms"] = longestFrame;
    }
}
BENCHMARK(PlayUntilTheBoard)->Iterations(1)->Unit(benchmark::kMillisecond);
