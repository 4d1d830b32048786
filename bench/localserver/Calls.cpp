/*
 * Measures how long the local server's handlers take to answer one request of a signed-in player,
 * called directly and without a network connection. The benchmarks at the end differ only in the
 * path they ask for.
 */
#include <filesystem>

#include <benchmark/benchmark.h>

#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"

namespace {

using namespace LocalServer;

// What a client asks for when its player comes home from a match, beside so many other accounts. Without the disk.
void Fetching(benchmark::State& state, const char* path) {
    const std::filesystem::path folder = std::filesystem::current_path() / "town-of-calls";
    // Clears what an interrupted run may have left, so that each run begins without accounts.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    {
        // The inner block ends the backend before its folder is deleted. The handlers are declared
        // first because the backend refers to them and must go before they do.
        HttpHandlers handlers;
        LocalBackend backend(handlers, folder.string());
        std::string ouid;
        // Each round overwrites the id, so the session belongs to the last account, Player99.
        for (int i = 0; i < 100; i++)
            ouid = Accounts::Add(backend, "Player" + std::to_string(i), "Secret12");
        const std::string token = Sessions::Open(backend, ouid, "device")["data"]["token"].AsText();
        const ServerRequest request{
            .Method = "POST", .Path = path, .Headers = {{"authorization", "Bearer " + token}}, .Body = "{}"};
        for (auto _ : state)
            benchmark::DoNotOptimize(handlers.Answer(request));
        // Saved only after the loop, which keeps the writing out of the time.
        backend.SaveChanges();
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK_CAPTURE(Fetching, Profile, "/Profile/fetch")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Fetching, Inventory, "/Inventory/list_v2")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Fetching, Outfit, "/GenericInventory/fetch")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Fetching, Quests, "/Quests/fetch")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Fetching, Rewards, "/Rewards/list")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Fetching, Event, "/Events/fetch")->Unit(benchmark::kMicrosecond);

}  // namespace
