/*
 * Measures how long Json::ReadInto takes to turn a text with 33,000 cards into objects. The same
 * text also goes through the bare event parser of nlohmann::json, which builds nothing, so that
 * the ratio of the two says more than a time that depends on the machine. TenMegabytes makes the
 * text from described structs, and BareEvents receives the events and only counts them.
 */
#include "base/Json.h"

#include <algorithm>
#include <chrono>

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace {

ENUM(Rarity, int32_t, Common, Rare, Epic, Legendary);

struct Printing {
    DESCRIBED(Printing)

    std::string Set;
    int32_t Number = 0;
    float Odds = 0;
};
// A field that is added to the struct has to be added to this list as well, or the description
// does not know it.
DESCRIBE(Printing, Set, Number, Odds);

struct Card : Record {
    DESCRIBED(Card, Record)

    std::string TypeName;
    std::string Text;
    ::Rarity Rarity = ::Rarity::Common;
    int32_t Cost = 0;
    int32_t Attack = 0;
    int32_t Health = 0;
    int64_t Hash = 0;
    bool IsPremium = false;
    std::vector<int32_t> Subtypes;
    std::vector<Printing> Printings;
};
DESCRIBE(Card, TypeName, Text, Rarity, Cost, Attack, Health, Hash, IsPremium, Subtypes, Printings);

using Cards = std::vector<Ptr<Card>>;

std::string TenMegabytes() {
    Cards cards;
    // The remainders differ from field to field, so neighbouring cards are not alike, yet each run
    // gets the same text.
    for (int i = 0; i < 33'000; i++) {
        auto card = Make<Card>();
        card->TypeName = "card_of_the_frozen_north_" + std::to_string(i);
        card->Text = "Deal 3 damage to an enemy. If it dies, draw a card that costs less.";
        card->Rarity = static_cast<Rarity>(i % 4);
        card->Cost = i % 11;
        card->Attack = i % 7;
        card->Health = i % 13;
        // Reaches about 8.8e13 for the last card, so the text also holds numbers that do not fit
        // into 32 bits.
        card->Hash = int64_t{i} * 2'654'435'761;
        card->Subtypes = {i % 5, i % 17, i % 31};
        // One short fraction and one that mostly needs many digits. The 3 keeps the divisor above
        // zero: the first card gets 1/3.
        card->Printings = {{"core", i, 0.25f}, {"return", i + 1, 1.0f / static_cast<float>(i + 3)}};
        cards.push_back(card);
    }
    return Json::Write(cards);
}

// The parser goes on as long as a handler returns true. Count is at least 1 after the increment,
// so each of these returns does both: it counts and says go on.
struct BareEvents : nlohmann::json_sax<nlohmann::json> {
    size_t Count = 0;

    bool null() override { return ++Count; }
    bool boolean(bool) override { return ++Count; }
    bool number_integer(number_integer_t) override { return ++Count; }
    bool number_unsigned(number_unsigned_t) override { return ++Count; }
    bool number_float(number_float_t, const string_t&) override { return ++Count; }
    bool string(string_t&) override { return ++Count; }
    bool binary(binary_t&) override { return ++Count; }
    bool start_object(size_t) override { return ++Count; }
    bool key(string_t&) override { return ++Count; }
    bool end_object() override { return ++Count; }
    bool start_array(size_t) override { return ++Count; }
    bool end_array() override { return ++Count; }
    // False ends the parsing at the first error.
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }
};

double SecondsOf(auto&& action) {
    auto start = std::chrono::steady_clock::now();
    action();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Both run in turns, because the machine's speed changes from one second to the next.
void ReadTenMegabytesOfJson(benchmark::State& state) {
    std::string text = TenMegabytes();
    std::vector<double> ratios;
    for (auto _ : state) {
        // New for each pass, so that reading starts with an empty list. They are destroyed after
        // both measurements, outside the measured time.
        Cards cards;
        BareEvents events;
        double reading = SecondsOf([&] { Json::ReadInto(cards, text); });
        double parsing = SecondsOf([&] { nlohmann::json::sax_parse(text, &events); });
        // Only the reading is reported as the time of the pass; the parsing shows up in the ratio
        // alone.
        state.SetIterationTime(reading);
        ratios.push_back(reading / parsing);
        if (cards.size() != 33'000 || events.Count == 0)
            state.SkipWithError("the text was not read");
    }
    // Puts the median in its place without sorting the rest: of 15 ratios, index 7 has seven on
    // either side. It is less sensitive to a disturbed pass than the mean.
    std::ranges::nth_element(ratios, ratios.begin() + static_cast<std::ptrdiff_t>(ratios.size() / 2));
    state.counters["of_bare_parse_events"] = ratios[ratios.size() / 2];
    state.counters["megabytes"] = static_cast<double>(text.size()) / 1e6;
}
BENCHMARK(ReadTenMegabytesOfJson)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(15);

}  // namespace
