/*
 * Times whole frames of a crowded match, from the game's step to the finished picture, and reports
 * them as manual time. Beside that it keeps a second figure, `own_ms`, made of the step and of a
 * repeated collecting of the draw lists, which leaves the driver out. The table must be filled
 * before the first frame, or the benchmark is skipped.
 */
#include <algorithm>

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "bench/engine/ThreadTime.h"
#include "bench/match/board/FullTable.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/ScreenPainter.h"
#include "engine/draw/ShownDrawables.h"

namespace {

// What drawing takes before the graphics driver is called.
void CollectForAllCameras() {
    for (const Ref<Camera>& camera : Camera::All()) {
        DrawView view = DrawView::Of(*camera);
        DrawList list(view);
        for (Drawable* drawable : ShownDrawables())
            drawable->Draw(list);
    }
}

// The time is that of a whole frame, to be held against `SixtyMovingCards`.
void FullBoard(benchmark::State& state) {
    TestTable table({.IsTester = true, .Draws = true});
    if (!Fill(table))
        return state.SkipWithError("The match does not begin");
    std::vector<double> own;
    for (auto _ : state) {
        Counters() = {};
        double step = Milliseconds([&] { table.Step(); });
        auto start = std::chrono::steady_clock::now();
        Drawing::DrawCameras();
        ScreenPainter::Finish();
        // Waits until the driver has carried out its commands; without it the clock would stop
        // while work is still queued.
        glFinish();
        // `step` is in milliseconds and the benchmark wants seconds: a step of 4 ms and 0.006 s of
        // drawing make 0.010 s.
        state.SetIterationTime((step / 1000) +
                               std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        own.push_back(step + Milliseconds(CollectForAllCameras));
    }
    std::ranges::sort(own);
    state.counters["own_ms"] = own[own.size() / 2];
    // The counters are cleared at the start of each frame, so these figures come from the last
    // one.
    state.counters["draw_calls"] = Counters().DrawCalls;
    state.counters["texts_laid_out_or_drawn"] = Counters().TextsLaidOut + Counters().TextsDrawn;
    state.counters["bytes_uploaded"] = static_cast<double>(Counters().BytesUploaded);
}

}  // namespace

BENCHMARK(FullBoard)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(120);
