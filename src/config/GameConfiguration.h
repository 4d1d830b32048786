#pragma once

#include <unordered_map>

#include "config/CardSet.h"

// All static content of the game.
//
// Lists and texts that a stored form leaves out are empty here, and nested records keep their defaults: no reader tells
// these from none. Where none has a meaning of its own, the field is a `Ptr` or an `optional` and says so.
struct GameConfiguration : Record {
    DESCRIBED(GameConfiguration, Record)

    std::vector<Ptr<CardDefinition>> CardDefinitions;
    std::vector<Ptr<CardSet>> CardCollection;

    // Each answers the first match in list order, or none. No id is special.
    Ptr<Card> FindCardById(int32_t id) const;
    Ptr<Card> FindCardByName(std::string_view name) const;
    Ptr<Card> FindCardByUniqueName(std::string_view uniqueName) const;
    Ptr<CardDefinition> FindCardDefinition(std::string_view name) const;

    // Makes look-ups by id fast. Every load ends with it; cards added by hand afterwards are not found until the next.
    void IndexCards();

private:
    template <class Matches>
    Ptr<Card> FindCard(Matches matches) const;

    std::unordered_map<int32_t, Ptr<Card>> _cardsById;
};
