#pragma once

#include <string>
#include <vector>

#include "config/GameManager.h"
#include "services/features/Inventory.h"
#include "tests/support/localserver/TestBackend.h"

// A player with a small collection. Names stand for type hashes.
class TestCollection : public TestBackend {
public:
    struct Kind {
        std::string Name;
        std::vector<ColorSubType> Colors = {ColorSubType::Strength};
        int32_t Regular = 3;
        int32_t Premium = 0;
        int32_t MaxCopies = 3;
        std::string AlternateOf = {};
        std::string Code = {};
        int32_t Cost = 1;
        std::string Rarity = "Common";
        bool CanCraft = true;
    };
    struct Line {
        std::string Name;
        int32_t Regular = 1;
        int32_t Premium = 0;
    };

    static int32_t Id(const std::string& name) { return UniqueResourceId::FromName(name).Id; }

    // The backend's next answers. The deck has the id 7.
    static std::string Describe(const std::vector<Kind>& kinds, const std::vector<Line>& deck = {});

    explicit TestCollection(const std::vector<Kind>& kinds, const std::vector<Line>& deck = {});
    // A new fetch.
    void Load(const std::vector<Kind>& kinds, const std::vector<Line>& deck = {});

    Ref<::Inventory> Inventory;
    Inventory::CardType& operator[](const std::string& name) const { return *Inventory->FindCardType(Id(name)); }
    // Set up for editing.
    Inventory::Deck& Deck() const;
    // Whether that worked.
    bool Add(const std::string& name, bool isPremium = false, bool ignoreTriColorRules = false) const;
};
