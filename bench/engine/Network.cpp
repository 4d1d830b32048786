/*
 * Measures what a thousand simultaneous HTTP calls cost the main thread, with the server in the
 * same process. Each call is a routine on one Caller, which sends, waits and counts its success in
 * Answers. The benchmark starts them all, then steps the engine until Answers shows that the round
 * is complete.
 */
#include <algorithm>
#include <chrono>
#include <thread>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/net/HttpRequest.h"
#include "engine/net/server/HttpServer.h"

namespace {

class Caller : public Component {
    DESCRIBED(Caller, Component)

public:
    // Takes the address by value, because the routine can outlive the expression that started it.
    Routine Call(std::string url) {
        auto request = HttpRequest::Send({.Url = url, .Method = "POST", .Body = "{}"});
        co_await request;
        // Adds 1 for a success and 0 otherwise, so a round is complete only when all its calls
        // have succeeded.
        Answers += request->IsSuccess();
    }
    int Answers = 0;
};
DESCRIBE(Caller) {}

template <class Work>
double Microseconds(Work work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

// What 1,000 calls cost the main thread: to send them, and in each frame until all are answered.
void RequestsInFlight(benchmark::State& state) {
    constexpr int Count = 1000;
    HttpServer server;
    // The delayed reply keeps many calls open at the same time.
    server.Handlers.Add("POST", "/",
                        [](const ServerRequest&) { return ServerReply{.Body = R"({"resultCode":0})", .Delay = 0.01}; });
    server.Start();
    Engine::Start({.IsHeadless = true});
    auto caller = SceneObject::Make("caller")->AddComponent<Caller>();
    Engine::Step(0.01);

    std::vector<double> sending, frames;
    for (auto _ : state) {
        caller->Answers = 0;
        sending.push_back(Microseconds([&] {
                              for (int i = 0; i < Count; i++)
                                  caller->StartRoutine(caller->Call(server.Url()));
                          }) /
                          Count);
        // The pause gives the answers time to arrive and is not measured; only the step is.
        while (caller->Answers < Count) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            frames.push_back(Microseconds([] { Engine::Step(0.002); }));
        }
    }
    // Sorted, so that an index gives a percentile: of 500 frames, 500 * 99 / 100 = 495 is the one
    // that 99 in 100 do not exceed.
    std::sort(sending.begin(), sending.end());
    std::sort(frames.begin(), frames.end());
    state.counters["us to send one"] = sending[sending.size() / 2];
    state.counters["us a frame"] = frames[frames.size() / 2];
    state.counters["us a frame, 99 of 100"] = frames[frames.size() * 99 / 100];
    Engine::End();
}
BENCHMARK(RequestsInFlight)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
