/*
 * Looks for the slowest frame while a very long text is laid out and then while it is scrolled.
 * The layout runs as a routine over several engine steps, and scrolling starts only when it has
 * finished, so the two are reported apart. Each step is a headless frame of 1/60 s.
 */
#include "ui/display/LongScroll.h"

#include <algorithm>

#include <benchmark/benchmark.h>

#include "bench/engine/ThreadTime.h"
#include "engine/Engine.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"

namespace {

// The engine is told that 1/60 s has passed, whatever the step really took; the result is the
// measured cost.
double Step() {
    return Milliseconds([] { Engine::Step(1 / 60.0); });
}

std::string Terms() {
    std::string terms;
    for (int i = 1; i <= 1500; i++) {
        terms += std::to_string(i) +
                 ". The player may keep, trade and play every card that the player has found, and "
                 "nobody else may do so in the player's name.\n";
    }
    return terms;
}

// The terms are 190 kB long. Drawing is left out: it takes as long as for any other label of that size.
void ReadTheTerms(benchmark::State& state) {
    Engine::Start({.IsHeadless = true, .Width = 1280, .Height = 720});
    auto canvas = SceneObject::Make("CanvasRoot")->AddComponent<Canvas>();
    canvas->SetCamera(SceneObject::Make("CameraUI")->AddComponent<Camera>());
    auto view = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LongText"), &canvas->Object());
    dynamic_cast<Rectangle&>(view->Transform()).Fill();
    // The view gets a frame before the text is set, so that its own first frame does not count as
    // layout.
    Step();

    auto scroll = view->GetComponent<LongScroll>();
    RoutineHandle layout = scroll->StartRoutine(scroll->SetText(Terms()));
    double slowestLayout = 0, slowest = 0;
    // The routine goes on only as the engine steps, so this loop both drives and times it.
    while (layout.IsRunning())
        slowestLayout = std::max(slowestLayout, Step());
    // 1000 iterations of 0.0005 bring this from 1 to about 0.5, so it stays within the range of
    // the scroll.
    float position = 1;
    for (auto _ : state) {
        // About two lines a frame.
        position -= 0.0005f;
        view->GetComponent<ScrollView>()->SetVerticalPosition(position);
        slowest = std::max(slowest, Step());
    }
    state.counters["slowest_ms"] = slowest;
    state.counters["slowest_while_laid_out_ms"] = slowestLayout;
    Engine::End();
}
BENCHMARK(ReadTheTerms)->Unit(benchmark::kMillisecond)->Iterations(1000);

}  // namespace
