#include <filesystem>

#include <benchmark/benchmark.h>

#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/collection/PlayerDecks.h"

namespace {

using namespace LocalServer;

// One call that saves a deck, until it is on the disk, beside so many accounts.
void SavingADeck(benchmark::State& state) {
    const std::filesystem::path folder = std::filesystem::current_path() / "saving-a-deck";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    {
        HttpHandlers handlers;
        LocalBackend backend(handlers, folder.string());
        std::string ouid;
        for (int64_t account = 0; account < state.range(0); account++) {
            ouid = Accounts::Add(backend);
            PlayerDecks(backend, ouid).GiveStart();
        }
        const std::string token = Sessions::Open(backend, ouid, "device")["data"]["token"].AsText();
        const JsonValue deck = PlayerDecks(backend, ouid).Describe()[0];
        const ServerRequest request{.Method = "POST",
                                    .Path = "/Inventory/saveDeck_v2",
                                    .Headers = {{"authorization", "Bearer " + token}},
                                    .Body = deck.Write()};
        backend.SaveChanges();
        for (auto _ : state) {
            if (handlers.Answer(request).Status != 200 || !backend.SaveChanges())
                state.SkipWithError("The deck is not saved");
        }
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(SavingADeck)->Arg(1)->Arg(1000)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(500);

}  // namespace
