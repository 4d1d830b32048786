/*
 * Example classes for the tests of fields and content, covering numbers, texts, enums, nested
 * structs, lists, maps and polymorphic records. The tests compare against the default values here,
 * so changing one breaks checks elsewhere.
 */
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.h"

// A few described classes that show every kind of field.
namespace Examples {

// Numbering goes on from the last given value, so Rare is 11 and Legendary is -2.
ENUM(Rarity, int32_t, None, Common = 10, Rare, Epic = -3, Legendary);
ENUM(Keywords, uint32_t, None, Guard = 1 << 0, Charge = 1 << 1, Drain = 1u << 31);

class Effect : public Record {
    DESCRIBED(Effect, Record)

public:
    // Being pure, it keeps Effect from being created by itself, which the tests of ClassInfo rely
    // on.
    virtual int Strength() const = 0;

    std::string Target = "enemy";
};

namespace Effects {

class Damage : public Effect {
    DESCRIBED(Damage, Effect)

public:
    int Strength() const override { return Amount; }

    int32_t Amount = 2;
};

class Chain : public Effect {
    DESCRIBED(Chain, Effect)

public:
    int Strength() const override;

    // The links may be of different classes, chains included, and may be null.
    std::vector<Ptr<Effect>> Links;
};

}  // namespace Effects

struct Slot {
    DESCRIBED(Slot)

    int32_t Lane = 1;
    Vector2 Offset{0.5f, 0};
};

class Card : public Record {
    DESCRIBED(Card, Record)

public:
    struct Price {
        DESCRIBED(Price)

        int64_t Gold = 100;
    };

    void Rename(const std::string& name) { Name = name; }
    void Pay(int32_t gold) { Cost.Gold -= gold; }
    // Card has a member called Rarity that hides the type of that name, so the type needs its full
    // path.
    void Promote(::Examples::Rarity rarity) { Rarity = rarity; }
    void Reset() { Cost.Gold = 0; }

    std::string Name = "unnamed";
    ::Examples::Rarity Rarity = ::Examples::Rarity::Common;
    ::Examples::Keywords Keywords = ::Examples::Keywords::None;
    bool IsPremium = true;
    uint8_t Level = 1;
    uint64_t Hash = 0;
    float Weight = 0.5f;
    double Odds = 0;
    std::optional<std::string> Flavour;
    Colour Tint;
    Quaternion Turn;
    Vector3 Place;
    Curve Growth;
    Price Cost;
    Ptr<Effect> OnPlay;
    std::vector<int32_t> Sets;
    std::vector<Slot> Slots;
    // The fixed size is a limit for the reader: a list of four entries is an error.
    std::array<int16_t, 3> Stats{1, 2, 3};
    std::map<::Examples::Rarity, std::string> Names;
    std::map<int32_t, Price> Offers;
    // Left out of JSON texts.
    int32_t TimesPlayed = 0;
    int32_t LastFrame = 0;
};

}  // namespace Examples
