/*
 * Measures the engine's overhead for each object in a frame: calling EachFrame on 20,000
 * components, and starting and resuming 100,000 routines. Both benchmarks take one step before
 * they measure, so that the setup of new objects is not counted. The allocation functions are
 * replaced for the whole program, which lets RunRoutines count what the engine allocates between
 * two moments.
 */
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <new>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/SceneObject.h"

static int64_t allocations = 0;

// The standard array form calls this one too, so its allocations are counted as well. Memory comes
// from malloc, hence both forms of delete must give it to free.
void* operator new(size_t size) {
    allocations++;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

// Changes the order of the values and needs at least one.
double Median(std::vector<double>& values) {
    std::nth_element(values.begin(), values.begin() + static_cast<int64_t>(values.size() / 2), values.end());
    return values[values.size() / 2];
}

template <class Work>
double Nanoseconds(Work work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::nano>(std::chrono::steady_clock::now() - start).count();
}

// Does next to nothing in a frame, so that the time measured is that of the call and not of the
// work.
class Spinner : public Component {
    DESCRIBED(Spinner, Component)

public:
    void EachFrame() override { Turns++; }
    int Turns = 0;
};
DESCRIBE(Spinner) {}

void UpdateComponents(benchmark::State& state) {
    constexpr int Count = 20'000;
    Engine::Start({.IsHeadless = true});
    std::vector<Spinner*> spinners;
    for (int i = 0; i < Count; i++)
        spinners.push_back(SceneObject::Make("spinner")->AddComponent<Spinner>().Get());
    Engine::Step(0.01);

    std::vector<double> frames, ratios;
    for (auto _ : state) {
        frames.push_back(Nanoseconds([] { Engine::Step(0.01); }) / Count);
        // The same calls without the engine, straight after the step, so both sides see a similar
        // load. 40 ns against 2 ns would give a ratio of 20.
        ratios.push_back(frames.back() / (Nanoseconds([&] {
                                              for (Spinner* spinner : spinners)
                                                  spinner->EachFrame();
                                          }) /
                                          Count));
    }
    state.counters["ns each"] = Median(frames);
    state.counters["times a plain loop"] = Median(ratios);
    Engine::End();
}
BENCHMARK(UpdateComponents)->Unit(benchmark::kMicrosecond);

Routine WaitFrames(int count) {
    for (int i = 0; i < count; i++)
        co_await NextFrame();
}

void RunRoutines(benchmark::State& state) {
    constexpr int Count = 100'000;
    Engine::Start({.IsHeadless = true});
    auto host = SceneObject::Make("host")->AddComponent<Spinner>();
    Engine::Step(0.01);

    auto startAll = [&](int frames) {
        for (int i = 0; i < Count; i++)
            host->StartRoutine(WaitFrames(frames));
    };
    std::vector<double> times;
    for (auto _ : state) {
        times.push_back(Nanoseconds([&] {
                            startAll(1);
                            Engine::Step(0.01);
                        }) /
                        Count);
    }
    state.counters["ns each"] = Median(times);

    // 100 frames outlast the 51 steps that follow, so no routine ends while it is measured. 50
    // steps with 100,000 routines make the 5 million.
    startAll(100);
    Engine::Step(0.01);
    times.clear();
    // Reserved before the count begins; otherwise the vector's own growth would appear among the
    // engine's allocations.
    times.reserve(50);
    int64_t before = allocations;
    for (int i = 0; i < 50; i++)
        times.push_back(Nanoseconds([] { Engine::Step(0.01); }) / Count);
    auto made = static_cast<double>(allocations - before);
    state.counters["allocations in 5 million resumed frames"] = made;
    state.counters["ns a resumed frame"] = Median(times);
    Engine::End();
}
BENCHMARK(RunRoutines)->Unit(benchmark::kMillisecond);

}  // namespace
