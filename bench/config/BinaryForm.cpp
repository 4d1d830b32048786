/*
 * Measures how fast the binary form of a configuration with 5,000 cards loads, compared with two
 * ways of reading the same cards from JSON: the tree of nlohmann::json and the project's own
 * reader. NewContent makes up the cards, and both forms are written once before the loop. Each
 * pass times the three readers one after the other, reports the binary one as its time and
 * collects the ratios, whose medians become counters.
 */
#include <algorithm>
#include <deque>

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include "base/Json.h"
#include "base/JsonValue.h"
#include "base/Stopwatch.h"
#include "config/GameConfiguration.h"
#include "config/binary/BinaryReader.h"
#include "config/binary/BinaryWriter.h"

namespace {

constexpr int CardCount = 5000;

LocalizedStringKey Key(int number, std::string_view what) {
    return {"card.of_the_frozen_north_" + std::to_string(number) + "." + std::string(what)};
}

// Everything follows from the number, so each run gets the same content. The remainders vary which
// lists are empty: a card has 0 to 2 mechanics, 0 or 1 effects, and every fourth has a reference.
Ptr<Card> NewCard(int number) {
    auto card = Make<Card>();
    card->ResourceId = UniqueResourceId::FromName("of_the_frozen_north_" + std::to_string(number));
    card->Production = true;
    card->Name = "Creature of the Frozen North " + std::to_string(number);
    card->NameKey = Key(number, "name");
    card->Definition = "Creature";
    card->DescriptionKey = Key(number, "text");
    card->Image = "cards/core/of_the_frozen_north_" + std::to_string(number);
    card->MechanicsEntries.resize(static_cast<size_t>(number % 3));
    if (number % 4 == 0)
        card->CardReferences = {{number}};
    card->PlayCardVO = "play_" + std::to_string(number);
    card->AttackCardVO = "attack_" + std::to_string(number);
    card->DeathCardVO = "death_" + std::to_string(number);
    card->Rarity = CardRarity::Epic;
    card->Subtypes = {CardSubtype::Creature, CardSubtype::Strength};
    card->CardFxRelations.resize(static_cast<size_t>(number % 2));
    card->SetIntegerAttribute(AttributeType::ManaCost, number % 12);
    card->SetIntegerAttribute(AttributeType::Attack, number % 9);
    card->SetIntegerAttribute(AttributeType::MaxHealth, number % 10);
    return card;
}

Ptr<GameConfiguration> NewContent() {
    auto content = Make<GameConfiguration>();
    for (int i = 0; i < CardCount; i++) {
        // A new set every 250 cards makes 20 sets. The first comes at i = 0, so back() below has
        // something to return.
        if (i % 250 == 0)
            content->CardCollection.push_back(Make<CardSet>());
        content->CardCollection.back()->Cards.push_back(NewCard(i));
    }
    return content;
}

// Without what the shipped form leaves out.
std::string WriteJson(const GameConfiguration& content) {
    std::string sets;
    for (const Ptr<CardSet>& set : content.CardCollection) {
        // Goes through text and back to get a generic value from which single fields can be
        // picked.
        JsonValue object = JsonValue::Parse(Json::Write(set));
        JsonValue cards;
        for (const JsonValue& card : object["Cards"].Items()) {
            JsonValue shipped;
            for (const Field& field : Card::StaticClass().Fields()) {
                // Leaves out the fields that the binary form does not carry; otherwise JSON would
                // have to read more and look slower than it is.
                if (!(field.Flags & NotBinary))
                    shipped.Set(field.Name, card[field.Name]);
            }
            cards.Append(shipped);
        }
        object.Set("Cards", cards);
        // The list is put together by hand: no comma before the first set, one before each later
        // one.
        sets += (sets.empty() ? "" : ",") + object.Write();
    }
    return "[" + sets + "]";
}

double SecondsOf(auto&& action) {
    Stopwatch watch = Stopwatch::StartNew();
    action();
    return watch.ElapsedSeconds();
}

// All run in turns, because the machine's speed changes from one second to the next. What they read is kept until the
// end: as at the start of the program, nobody finds a heap full of holes.
void LoadFiveThousandCards(benchmark::State& state) {
    Ptr<GameConfiguration> content = NewContent();
    std::string bytes = WriteBinaryForm(*content);
    std::string json = WriteJson(*content);
    struct Run {
        Ptr<GameConfiguration> Loaded;
        std::vector<Ptr<CardSet>> Sets;
        nlohmann::json Parsed;
    };
    // A deque leaves the earlier runs where they are when it grows.
    std::deque<Run> runs;
    std::vector<double> ofParsing, ofReading;
    for (auto _ : state) {
        // The names are bound by position, so they have to follow the order of the members of Run.
        // They refer to the run in the deque, and what is assigned below stays there.
        auto& [loaded, sets, parsed] = runs.emplace_back();
        double loading = SecondsOf([&] {
            loaded = ReadBinaryForm<GameConfiguration>(bytes);
            // The index counts as part of loading, as the cards cannot be found by id without it.
            // The JSON readers below do without one, so the comparison does not favour the binary
            // form.
            loaded->IndexCards();
        });
        double parsing = SecondsOf([&] { parsed = nlohmann::json::parse(json); });
        double reading = SecondsOf([&] { Json::ReadInto(sets, json); });
        state.SetIterationTime(loading);
        // Below 1 the binary form is faster: 0.1 means a tenth of the time.
        ofParsing.push_back(loading / parsing);
        ofReading.push_back(loading / reading);
        // Looks for the very last card by its id, which fails if the reading stopped early or the
        // index is incomplete.
        if (!loaded->FindCardById(content->CardCollection.back()->Cards.back()->ResourceId.Id) || sets.empty())
            state.SkipWithError("the cards were not read");
    }
    // Sorts in place. With seven passes, index 3 is the middle one.
    auto median = [](std::vector<double>& values) {
        std::ranges::sort(values);
        return values[values.size() / 2];
    };
    state.counters["of_parsing_as_json"] = median(ofParsing);
    state.counters["of_our_own_json"] = median(ofReading);
    state.counters["megabytes"] = static_cast<double>(bytes.size()) / 1e6;
    state.counters["megabytes_as_json"] = static_cast<double>(json.size()) / 1e6;
}
BENCHMARK(LoadFiveThousandCards)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(7);

}  // namespace
