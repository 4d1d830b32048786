/*
 * Measures how the collection window copes with 2,000 cards and 50 decks. MakeLargeCollection
 * enlarges both the configuration and the server's answer about what the player owns, since the
 * two have to agree. The benchmark then opens the window, types a search, presses a filter and
 * turns all pages of one tab. Timed adds the following frame to each action, because part of the
 * work may happen only there.
 */
#include <benchmark/benchmark.h>
#include <algorithm>

#include "assets/CardAssetManager.h"
#include "assets/CardImageAssetManager.h"
#include "base/Format.h"
#include "bench/engine/ThreadTime.h"
#include "collection/UIDeckUtils.h"
#include "config/GameManager.h"
#include "config/cards/CardSet.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "tests/support/app/TestGame.h"

namespace {

// Makes up cards from the real ones until the player owns 2,000, and copies decks until there are 50.
void MakeLargeCollection(TestGame& game) {
    constexpr size_t Cards = 2000, Decks = 50;
    // Another configuration, so that all who have looked into the old one look anew.
    GameManager::Instance().Config = Make<GameConfiguration>(*GameManager::Instance().Config);
    GameConfiguration& config = *GameManager::Instance().Config;
    // A real answer from the backend serves as the pattern for the large one.
    JsonValue answer = game.CallAs(game.AddPlayer("Ben"), EndpointType::Inventory, "list_v2", JsonValue::Object());
    JsonValue::List types = answer["inventory"]["cardTypes"].Items(), decks = answer["inventory"]["decks"].Items();

    auto set = Make<CardSet>();
    set->Name = "Made up";
    set->DisplayIcon = config.CardCollection.front()->DisplayIcon;
    set->DisplayName = config.CardCollection.front()->DisplayName;
    // The list grows while it is read, so the remainder uses its first length: only real cards are
    // copied. With 300 real ones, i = 310 copies number 10 under a new name.
    for (size_t i = 0, real = types.size(); types.size() < Cards; i++) {
        JsonValue type = types[i % real];
        // Every type in the answer must be known to the configuration, since the card found is
        // copied without a check.
        auto card = Make<Card>(*config.FindCardById(int32_t(type["typeHash"].AsInt())));
        card->ResourceId = UniqueResourceId::FromName(Format("made_up_{0}", i));
        set->Cards.push_back(card);
        types.push_back(type.Set("typeHash", card->ResourceId.Id).Set("exportCode", ""));
    }
    config.CardCollection.push_back(set);
    // After the new set is in, so that the made-up cards can be found by their ids.
    config.IndexCards();
    for (JsonValue& type : types)
        type.Set("numRegular", 3).Set("numPremium", 1);
    // Copies the first three decks in turn under the ids 100, 101 and so on. A single deck is
    // enough to start with, since i = 1 then finds the copy that i = 0 made.
    for (size_t i = 0; decks.size() < Decks; i++)
        decks.push_back(JsonValue(decks[i % 3]).Set("id", int64_t(100 + i)));

    answer.Member("inventory").Set("cardTypes", types).Set("decks", decks);
    // Has to be in place before Refresh asks for the list.
    game.AnswerOnce("/Inventory/list_v2", {.Body = answer.Write()});
    game.Services().Inventory->Refresh();
    // The lookup reaches 2,000 only if all hashes differ, which is why each copy got an id from
    // its own name.
    game.Until([] { return UIDeckUtils::ReadyInventory()->CardTypeLookup().size() == Cards; });
}

// The action and the frame that shows it.
double Timed(TestGame& game, const std::function<void()>& action) {
    return Milliseconds([&] {
        action();
        game.Step();
    });
}

// Takes a copy, as sorting would change the caller's order. Of six values it is the fourth
// smallest. The list must not be empty.
double Median(std::vector<double> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

}  // namespace

// The window opens in under 100 ms; a page, a letter or a filter takes under 8 ms; pictures of past pages are let go.
static void LargeCollection(benchmark::State& state) {
    for (auto _ : state) {
        TestGame game;
        MakeLargeCollection(game);
        game.Run(1);
        double opening = Timed(game, [] { TestGame::Find("_collectionBtn")->GetComponent<Button>()->Click(); });
        // Adds up frames until the first card shows its face, at most 600 of them. The search for
        // it between the frames is not counted.
        for (int frame = 0; frame < 600 && !TestGame::Find("CardHolder/Face"); frame++)
            opening += Timed(game, [] {});
        for (int frame = 0; frame < 3; frame++)
            opening += Timed(game, [] {});
        state.counters["opening, ms"] = opening;
        game.Reach("DeckEditorState");
        game.Run(1);

        std::vector<double> letters, filters, pages;
        auto search = TestGame::Find("SearchTextFilter")->GetComponent<TextField>();
        // Typed letter by letter, as a player would. The empty text at the end removes the search
        // again, so that the next steps see all cards.
        for (const char* text : {"g", "gu", "gua", "guar", "guard", "guard b", ""})
            letters.push_back(Timed(game, [&] { search->SetText(text); }));
        auto cost = TestGame::Find("Cost3")->GetComponent<Toggle>();
        // An even number of presses leaves the filter as it was.
        for (int press = 0; press < 6; press++)
            filters.push_back(Timed(game, [&] { cost->SetOn(!cost->IsOn()); }));

        game.Press("ColorTabs/Strength");
        size_t most = 0;
        // Looks for the button before each page; the last page is reached when there is none.
        while (Ref<SceneObject> next = TestGame::Find("ButtonNextPage")) {
            pages.push_back(Timed(game, [&] { next->GetComponent<Button>()->Click(); }));
            // Time for pictures to arrive and old ones to go, not counted as part of turning the
            // page.
            game.Run(0.05);
            // The highest number of pictures held at once. If past pages were not let go, it would
            // grow with the number of pages.
            most = std::max(most, CardAssetManager::Instance()->CardImageManager->AssetCount());
        }
        state.counters["letter, ms"] = Median(letters);
        state.counters["filter, ms"] = Median(filters);
        state.counters["page, ms"] = Median(pages);
        state.counters["pages"] = double(pages.size());
        state.counters["most pictures"] = double(most);
    }
}
BENCHMARK(LargeCollection)->Iterations(1)->Unit(benchmark::kMillisecond);
