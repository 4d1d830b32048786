#include <sys/resource.h>

#include <algorithm>
#include <ctime>
#include <vector>

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "bench/match/board/FullTable.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/ScreenPainter.h"
#include "localserver/collection/Possessions.h"

namespace {

double Now(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

struct FrameTimes {
    // Until the last pixel is painted.
    double Whole;
    // Of all threads together: what counts where other programs want the machine, too.
    double Work;
};

void DrawFrame(TestGame& game) {
    game.Step();
    Drawing::DrawCameras();
    Drawing::DrawOverlay();
    ScreenPainter::Finish();
    glFinish();
}

// The best median of several runs.
FrameTimes Measure(TestGame& game) {
    constexpr int Runs = 8, Frames = 15;
    FrameTimes best{1e9, 1e9};
    for (int run = 0; run < Runs; run++) {
        std::vector<double> whole, work;
        for (int frame = 0; frame < Frames; frame++) {
            double start = Now(CLOCK_MONOTONIC), workStart = Now(CLOCK_PROCESS_CPUTIME_ID);
            DrawFrame(game);
            whole.push_back(Now(CLOCK_MONOTONIC) - start);
            work.push_back(Now(CLOCK_PROCESS_CPUTIME_ID) - workStart);
        }
        std::ranges::sort(whole);
        std::ranges::sort(work);
        best = {std::min(best.Whole, whole[Frames / 2]), std::min(best.Work, work[Frames / 2])};
    }
    return best;
}

double MostMemory() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

// An evening with the client. No frame may take more than 16 ms on eight cores that draw in software. The memory is
// that of the client with the backend and the host of its match.
void Screens(benchmark::State& state) {
    for (auto _ : state) {
        TestTable game({.IsTester = true, .Draws = true, .Prepare = [](TestGame& asked) {
                            LocalServer::Possessions(asked.Backend, asked.Ouid).AddPackages("cardpack_core", 3);
                        }});
        auto note = [&](const std::string& screen) {
            game.Run(2);
            game.TakePicture("Screen" + screen);
            FrameTimes times = Measure(game);
            state.counters[screen + ", ms a frame"] = times.Whole;
            state.counters[screen + ", ms of all cores"] = times.Work;
            state.counters[screen + ", MB"] = MostMemory();
        };
        note("1 landing page");
        game.Press("_collectionBtn");
        game.Reach("DeckEditorState");
        note("2 collection");
        game.Press("_backBtn");
        game.Reach("MainMenu");
        game.Press("_storeBtn");
        game.Reach("StoreState");
        note("3 store");
        game.Press("_backBtn");
        game.Reach("MainMenu");
        game.Press("_packsContainer");
        game.Reach("PackOpenState");
        note("4 packs");
        game.Press("_backBtn");
        game.Reach("MainMenu");
        if (!Fill(game))
            return state.SkipWithError("The match does not begin");
        note("5 match");
    }
}
BENCHMARK(Screens)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
