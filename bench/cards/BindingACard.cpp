/*
 * Measures how long a card that already lies on the table takes to show another model, by
 * switching it between two.
 */
#include <benchmark/benchmark.h>

#include "tests/cards/CardTable.h"

namespace {

// Two other cards keep the pictures loaded.
void BindingACard(benchmark::State& state) {
    CardTable table;
    const Ptr<ClientCard> models[] = {table.Model("queen_orla"), table.Model("weather_glass")};
    for (const Ptr<ClientCard>& model : models)
        table.Lay(model);
    Ref<Card3D> card = table.Lay(models[0]);
    size_t turn = 0;
    for (auto _ : state) {
        card->ResetState();
        // Starts with models[1], as the card was laid with models[0], so every pass really changes
        // the card.
        card->SetCardAndRefreshVisuals(models[++turn % std::size(models)], nullptr);
    }
}

}  // namespace

BENCHMARK(BindingACard)->Unit(benchmark::kMillisecond)->Iterations(500);
