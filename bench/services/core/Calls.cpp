/*
 * Sends a burst of backend calls to a server in the same process and then steps the engine until
 * every answer has come back. Sending and stepping are timed apart, since both hold up the main
 * thread. The figures are medians, with one more for the slow end of the frames.
 */
#include <algorithm>
#include <chrono>
#include <thread>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/net/server/HttpServer.h"
#include "services/core/HTTPUtils.h"

namespace {

template <class Work>
double Milliseconds(Work work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// What 1,000 backend calls cost the main thread: to send them, and in each frame until all are answered.
void CallsInFlight(benchmark::State& state) {
    constexpr int Count = 1000;
    HttpServer server;
    server.Handlers.Add("POST", "/shop/list",
                        [](const ServerRequest&) { return ServerReply{.Body = R"({"resultCode":0})", .Delay = 0.1}; });
    server.Start();
    Engine::Start({.IsHeadless = true});
    SceneObject::Make("backend")->AddComponent<HTTPUtils>();
    // One step goes by before anything is timed, so that the new component's first frame is not in
    // the figures.
    Engine::Step(0.01);

    std::vector<double> sending, frames;
    for (auto _ : state) {
        int answers = 0;
        sending.push_back(Milliseconds([&] {
            for (int i = 0; i < Count; i++)
                HTTPUtils::Post(HTTPUtils::EmptyBody(), server.Url() + "/shop", "list", "token",
                                [&](const HTTPUtils::BaseResult&) { answers++; });
        }));
        // The callbacks write to `answers` by reference, so the iteration may not end before the
        // last has run. The sleep lies outside the timed part and matches the 0.002 s that the
        // engine is told.
        while (answers < Count) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            frames.push_back(Milliseconds([] { Engine::Step(0.002); }));
        }
    }
    std::ranges::sort(sending);
    std::ranges::sort(frames);
    state.counters["ms to send all"] = sending[sending.size() / 2];
    state.counters["ms a frame"] = frames[frames.size() / 2];
    // Of 500 sorted frames this is index 495, with four slower ones above it.
    state.counters["ms a frame, 99 of 100"] = frames[frames.size() * 99 / 100];
    // The engine ends while `server` still exists, as that is destroyed only on return.
    Engine::End();
}
BENCHMARK(CallsInFlight)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
