/*
 * Compares what saving one deck costs in a backend with 1 account and in one with 1000, from the
 * request until the changes are written. Each town adds its accounts, opens a session for one of
 * them and keeps a ready request, which `SaveDeck` sends through the handlers again and again.
 * Both towns save in every iteration, so the benchmark's own time covers the two together; the
 * medians taken after the loop tell them apart.
 */
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <vector>

#include <benchmark/benchmark.h>

#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/collection/PlayerDecks.h"

namespace {

using namespace LocalServer;

// A backend with so many accounts, of which one saves a deck again and again.
class Town {
public:
    explicit Town(int accounts) : _folder(std::filesystem::current_path() / ("town-" + std::to_string(accounts))) {
        std::string ouid;
        // `ouid` keeps the account added last, and that one opens the session and saves, so
        // `accounts` must be at least 1.
        for (int i = 0; i < accounts; i++) {
            ouid = Accounts::Add(_backend);
            PlayerDecks(_backend, ouid).GiveStart();
        }
        const std::string token = Sessions::Open(_backend, ouid, "device")["data"]["token"].AsText();
        _request = {.Method = "POST",
                    .Path = "/Inventory/saveDeck_v2",
                    .Headers = {{"callid", ""}, {"authorization", "Bearer " + token}},
                    .Body = PlayerDecks(_backend, ouid).Describe()[0].Write()};
        _backend.SaveChanges();
    }

    // One call, until it is on the disk.
    bool SaveDeck() {
        _request.Headers[0].Value = std::to_string(_calls.size());
        const auto start = std::chrono::steady_clock::now();
        // Nothing is written unless the reply is 200. The time is noted either way.
        const bool isSaved = _handlers.Answer(_request).Status == 200 && _backend.SaveChanges();
        _calls.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        return isSaved;
    }
    double MedianCall() {
        std::ranges::sort(_calls);
        // Of 2000 sorted calls this takes index 1000, the upper of the middle two. It needs at
        // least one call.
        return _calls[_calls.size() / 2];
    }

private:
    struct Folder : std::filesystem::path {
        explicit Folder(const path& place) : path(place) {
            remove_all(place);
            create_directories(place);
        }
        ~Folder() { remove_all(*this); }
    };
    Folder _folder;
    HttpHandlers _handlers;
    // Declared after the folder and the handlers, so that it is destroyed before them and the
    // folder is removed last.
    LocalBackend _backend{_handlers, _folder.string()};
    ServerRequest _request;
    std::vector<double> _calls;
};

// In turns, because a busy machine is slower from one moment to the next.
void SavingADeck(benchmark::State& state) {
    Town small(1), large(1000);
    for (auto _ : state) {
        if (!small.SaveDeck() || !large.SaveDeck())
            state.SkipWithError("The deck is not saved");
    }
    state.counters["ms beside 1 account"] = small.MedianCall();
    state.counters["ms beside 1000 accounts"] = large.MedianCall();
}
BENCHMARK(SavingADeck)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(2000);

}  // namespace
