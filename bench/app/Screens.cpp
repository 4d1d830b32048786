#include <sys/resource.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <vector>

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "bench/match/board/FullTable.h"
#include "engine/FrameSystem.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/ScreenPainter.h"
#include "engine/draw/Window.h"
#include "localserver/collection/Possessions.h"
#include "match/protocol/CheatService.pb.h"
#include "tests/support/app/Journey.h"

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

// Also on the way from one screen to the next, when the pictures of both are there.
bool drawsFrames = true;
const FrameSystem draws(FrameStep::Presentation, [] {
    if (!drawsFrames || !Window::IsOpen())
        return;
    Drawing::DrawCameras();
    Drawing::DrawOverlay();
    ScreenPainter::Finish();
    glFinish();
});

// The best median of several runs. They are spread over the time in which a gust sways the signs of the landing page
// and leaves them alone again: a frame of the gust takes twice as long.
FrameTimes Measure(TestGame& game) {
    constexpr int Runs = 8, Frames = 15;
    constexpr double SecondsBetweenRuns = 1.5;
    FrameTimes best{1e9, 1e9};
    for (int run = 0; run < Runs; run++) {
        drawsFrames = false;
        game.Run(SecondsBetweenRuns);
        drawsFrames = true;
        std::vector<double> whole, work;
        for (int frame = 0; frame < Frames; frame++) {
            double start = Now(CLOCK_MONOTONIC), workStart = Now(CLOCK_PROCESS_CPUTIME_ID);
            game.Step();
            whole.push_back(Now(CLOCK_MONOTONIC) - start);
            work.push_back(Now(CLOCK_PROCESS_CPUTIME_ID) - workStart);
        }
        std::ranges::sort(whole);
        std::ranges::sort(work);
        best = {std::min(best.Whole, whole[Frames / 2]), std::min(best.Work, work[Frames / 2])};
    }
    return best;
}

// Since it was asked for the last time.
double MostMemory() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // 5 lets the kernel look for the peak anew.
    std::ofstream("/proc/self/clear_refs") << 5;
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

// An evening with the client: all screens of the menu, a match, and all screens again. No frame may take more than 16
// ms on eight cores that draw in software. The memory is that of the client with the backend and the host of its match.
void Screens(benchmark::State& state) {
    static constexpr struct {
        const char* Name;
        const char* Button;
    } Menus[] = {
        {"2 collection", "_collectionBtn"}, {"3 store", "_controls/_storeBtn"}, {"4 packs", "_packsContainer"},
        {"6 solo", "_controls/_soloBtn"},   {"6 versus", "_versusBtn"},         {"6 events", "_controls/_eventsBtn"},
        {"7 quests", "Dock/_questsBtn"},    {"7 news", "Dock/_newsBtn"},        {"7 profile", "Dock/_profileBtn"},
    };
    for (auto _ : state) {
        TestTable game({.IsTester = true, .Draws = true, .Prepare = [](TestGame& game) {
                            LocalServer::Possessions(game.Backend, game.Ouid).AddPackages("cardpack_core", 3);
                        }});
        double peak = 0;
        auto note = [&](const std::string& screen) {
            game.Run(2);
            game.TakePicture("Screen" + screen);
            FrameTimes times = Measure(game);
            state.counters[screen + ", ms a frame"] = times.Whole;
            state.counters[screen + ", ms of all cores"] = times.Work;
            const double memory = MostMemory();
            state.counters[screen + ", MB at most"] = memory;
            peak = std::max(peak, memory);
        };
        auto seeMenus = [&] {
            note("1 landing page");
            for (const auto& menu : Menus) {
                game.Press(menu.Button);
                note(menu.Name);
                Journey::Escape(game);
                game.Run(1);
                Journey::IsHome(game);
            }
        };
        seeMenus();
        if (!Fill(game))
            return state.SkipWithError("The match does not begin");
        note("5 match");
        CcgCheat::CheatRequest cheat;
        cheat.set_type(CcgCheat::FORCE_WIN);
        cheat.set_player_unique_id(game.UidOf(PlayerControllerType::Player));
        game.Cheat(cheat);
        Journey::PressOnUntil(game, "_controls/_playBtn");
        seeMenus();
        state.counters["peak, MB"] = peak;
    }
}
BENCHMARK(Screens)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
