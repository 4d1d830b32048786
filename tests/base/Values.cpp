/*
 * Checks copying, comparing, clearing, setting, blending and finding of fields that are reached
 * through descriptions of their types. One card with its lists, maps and pointers filled serves
 * the tests of copying and clearing, and small templates pick the description that fits a C++
 * type. The last test covers when a record behind a pointer may be written to in place.
 */
#include "base/Values.h"

#include <limits>

#include <gtest/gtest.h>

#include "tests/base/ExampleRecords.h"

using namespace Examples;

namespace {

// Takes the description from the type of the value. 128 bits hold the ranges of both int64_t and
// uint64_t, so numbers too large for a field can be passed in and refused.
template <class T>
bool SetInteger(T& value, __int128 number) {
    return Values::SetInteger(FieldTypeOf<T>::Value, &value, number);
}

template <class T>
T Blend(T a, T b, float t) {
    T result{};
    Values::Blend(FieldTypeOf<T>::Value, &result, &a, &b, t);
    return result;
}

Ptr<Card> MakeCard() {
    auto card = Make<Card>();
    card->Name = "Wolf";
    card->Flavour = "Howls";
    card->OnPlay = Make<Effects::Damage>();
    card->Sets = {3, 1};
    card->Slots = {{.Lane = 4}};
    card->Stats = {7, 8, 9};
    card->Growth.Keys = {{0, 1, 2}};
    card->Names[Rarity::Rare] = "Alpha";
    card->Offers[5].Gold = 50;
    card->TimesPlayed = 6;
    card->LastFrame = 77;
    return card;
}

}  // namespace

TEST(Values, CopiesOwnTheirListsAndShareTheirRecords) {
    Ptr<Card> card = MakeCard();
    Ptr<Card> copy = Values::CopyRecord(card.Get()).As<Card>();
    EXPECT_TRUE(Values::EqualFields(Card::StaticClass(), card.Get(), copy.Get()));
    // The pointer is copied, not the record behind it: both cards share one effect.
    EXPECT_EQ(copy->OnPlay, card->OnPlay);
    EXPECT_EQ(copy->TimesPlayed, 6);
    EXPECT_EQ(copy->LastFrame, 77);

    // Each change touches one field, and the comparison must notice it. Offers[6] merely adds an
    // entry, and the new Damage differs from the old one just by being another record, so records
    // are compared by identity.
    for (auto change : std::initializer_list<void (*)(Card&)>{
             [](Card& c) { c.Sets[1]++; }, [](Card& c) { c.Slots[0].Offset.y = 3; }, [](Card& c) { c.Stats[2] = 0; },
             [](Card& c) { c.Names[Rarity::Rare] = "Beta"; }, [](Card& c) { c.Offers[6]; },
             [](Card& c) { c.Flavour = std::nullopt; }, [](Card& c) { c.OnPlay = Make<Effects::Damage>(); },
             [](Card& c) { c.Growth.Keys.clear(); }, [](Card& c) { c.Tint.a = 0; }}) {
        // Undoes the previous change, so that each is tested alone.
        Values::CopyFields(Card::StaticClass(), copy.Get(), card.Get());
        change(*copy);
        EXPECT_FALSE(Values::EqualFields(Card::StaticClass(), card.Get(), copy.Get()));
    }
    // The copy had its second number raised to 2, and the original must not see it.
    EXPECT_EQ(card->Sets, (std::vector{3, 1}));
}

TEST(Values, ClearedFieldsAreNoneAndNotTheirDefaults) {
    Ptr<Card> card = MakeCard();
    Values::ClearFields(Card::StaticClass(), card.Get());
    EXPECT_EQ(card->Name, "");
    EXPECT_EQ(card->Rarity, Rarity::None);
    EXPECT_FALSE(card->IsPremium);
    EXPECT_EQ(card->Weight, 0);
    EXPECT_EQ(card->Tint, (Colour{0, 0, 0, 0}));
    EXPECT_EQ(card->Cost.Gold, 0);
    EXPECT_EQ(card->Flavour, std::nullopt);
    EXPECT_FALSE(card->OnPlay);
    EXPECT_TRUE(card->Sets.empty() && card->Slots.empty() && card->Names.empty() && card->Growth.Keys.empty());
    EXPECT_EQ(card->Stats, (std::array<int16_t, 3>{}));
}

TEST(Values, NumbersOutsideTheFieldAreRefused) {
    int8_t small = 5;
    EXPECT_TRUE(SetInteger(small, -128));
    EXPECT_FALSE(SetInteger(small, 128));
    // The refused 128 leaves the earlier value in place.
    EXPECT_EQ(small, -128);
    uint64_t large = 0;
    EXPECT_TRUE(SetInteger(large, std::numeric_limits<uint64_t>::max()));
    EXPECT_EQ(large, std::numeric_limits<uint64_t>::max());
    EXPECT_FALSE(SetInteger(large, -1));
    bool flag = false;
    EXPECT_FALSE(SetInteger(flag, 2));
    Rarity rarity = Rarity::None;
    // An enum field takes negative numbers too; -3 is the value of Epic.
    EXPECT_TRUE(SetInteger(rarity, -3));
    EXPECT_EQ(rarity, Rarity::Epic);
}

TEST(Values, BlendGoesBetweenNumbersAndSwitchesTheRest) {
    EXPECT_EQ(Blend(2.0f, 4.0f, 0.25f), 2.5f);
    // Beyond 1 the line is carried on: 2 + 1.5 * (4 - 2) = 5.
    EXPECT_EQ(Blend(2.0f, 4.0f, 1.5f), 5.0f);
    // At 1 the second value must come out exactly, without the rounding error that a + (b - a) * t
    // can bring.
    EXPECT_EQ(Blend(0.1f, 0.3f, 1), 0.3f);
    // 10 + 0.46 * 10 = 14.6 is rounded to 15, not cut to 14.
    EXPECT_EQ(Blend(10, 20, 0.46f), 15);
    EXPECT_EQ(Blend(Vector3(0, 2, 4), Vector3(4, 2, 0), 0.5f), Vector3(2, 2, 2));
    EXPECT_EQ(Blend(Colour{1, 1, 1, 1}, Colour{0, 1, 1, 0}, 0.5f), (Colour{0.5f, 1, 1, 0.5f}));
    // A bool has nothing in between, so it keeps the first value until t reaches 1.
    EXPECT_FALSE(Blend(false, true, 0.9f));
    EXPECT_TRUE(Blend(false, true, 1));
}

TEST(Values, FindsFieldsAndPartsOfThem) {
    Card card;
    // Gives the address inside this very card, or null, so that a hit can be compared with the
    // address of the member itself.
    auto find = [&](std::string_view path) -> void* {
        auto place = Values::Find(Card::StaticClass(), path);
        return place ? place->In(&card) : nullptr;
    };
    EXPECT_EQ(find("Weight"), &card.Weight);
    EXPECT_EQ(find("Place.y"), &card.Place.y);
    EXPECT_EQ(find("Tint.a"), &card.Tint.a);
    EXPECT_EQ(find("Cost.Gold"), &card.Cost.Gold);
    for (const char* wrong : {"", "Place.", "Place.w", "Place.xy", "Place.r", "Weight.x", "Cost.Silver", "Cost.Gold.x"})
        EXPECT_EQ(find(wrong), nullptr) << wrong;
}

TEST(Values, ARecordThatOthersHoldIsNotWrittenTo) {
    const FieldType& type = FieldTypeOf<Ptr<Effect>>::Value;
    Ptr<Effect> pointer;
    EXPECT_EQ(Values::OwnRecord(type, &pointer, Effect::StaticClass()), nullptr) << "no whole class";
    EXPECT_EQ(Values::OwnRecord(type, &pointer, Card::StaticClass()), nullptr) << "no effect";

    Record* own = Values::OwnRecord(type, &pointer, Effects::Damage::StaticClass());
    pointer->Target = "self";
    // With a single holder the same record is handed out again.
    EXPECT_EQ(Values::OwnRecord(type, &pointer, Effects::Damage::StaticClass()), own);

    Ptr<Effect> other = pointer;
    // With a second holder the pointer gets a copy of its own, Target included, while the other
    // keeps the old record.
    EXPECT_NE(Values::OwnRecord(type, &pointer, Effects::Damage::StaticClass()), own);
    EXPECT_EQ(pointer->Target, "self");
    EXPECT_EQ(other.Get(), own);
}
