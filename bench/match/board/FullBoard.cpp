#include <algorithm>

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "bench/engine/ThreadTime.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Drawables.h"
#include "engine/draw/ScreenBuffer.h"
#include "match/board/PerPlayer.h"
#include "tests/support/app/TestTable.h"

namespace {

// 16 creatures with statuses, 8 supports, two hands of 10, and weather on both lanes.
bool Fill(TestTable& table) {
    if (!table.Begin({.Scenario = "two_weathers"}) || !table.PlayToTurn(1))
        return false;
    const char* creatures[] = {"ink_sprite",  "old_stump",     "night_lynx",    "iron_oak",
                               "bell_warden", "leech_blossom", "otter_courier", "standing_stone"};
    const char* supports[] = {"weather_glass", "forge_song", "smugglers_cellar", "chapel_candles"};
    for (PlayerControllerType side : BothPlayers) {
        for (int i = 0; i < 8; i++)
            table.Put(creatures[i], side, i / 4);
        for (const char* support : supports)
            table.Put(support, side);
        for (size_t held = table.Cards(GameZoneName::Hand, side).size(); held < 10; held++)
            table.Give(creatures[held % std::size(creatures)], side);
    }
    table.SetAttribute(PlayerControllerType::Player, AttributeType::Mana, 12);
    table.Run(4);
    table.TakePicture("FullBoard");
    return true;
}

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
        ScreenBuffer::Finish();
        glFinish();
        state.SetIterationTime((step / 1000) +
                               std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        own.push_back(step + Milliseconds(CollectForAllCameras));
    }
    std::ranges::sort(own);
    state.counters["own_ms"] = own[own.size() / 2];
    state.counters["draw_calls"] = Counters().DrawCalls;
    state.counters["texts_laid_out_or_drawn"] = Counters().TextsLaidOut + Counters().TextsDrawn;
    state.counters["bytes_uploaded"] = static_cast<double>(Counters().BytesUploaded);
}

}  // namespace

BENCHMARK(FullBoard)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(120);
