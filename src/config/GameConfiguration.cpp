#include "config/GameConfiguration.h"

#include <algorithm>

DESCRIBE(GameConfiguration) {
    FIELD(CardDefinitions);
    FIELD(CardCollection);
}

template <class Matches>
Ptr<Card> GameConfiguration::FindCard(Matches matches) const {
    for (const Ptr<CardSet>& set : CardCollection) {
        auto found = std::ranges::find_if(set->Cards, [&](const Ptr<Card>& card) { return matches(*card); });
        if (found != set->Cards.end())
            return *found;
    }
    return nullptr;
}

Ptr<Card> GameConfiguration::FindCardById(int32_t id) const {
    if (_cardsById.empty())
        return FindCard([&](const Card& card) { return card.ResourceId.Id == id; });
    auto found = _cardsById.find(id);
    return found == _cardsById.end() ? nullptr : found->second;
}

Ptr<Card> GameConfiguration::FindCardByName(std::string_view name) const {
    return FindCard([&](const Card& card) { return card.Name == name; });
}

Ptr<Card> GameConfiguration::FindCardByUniqueName(std::string_view uniqueName) const {
    return FindCard([&](const Card& card) { return card.ResourceId.UniqueName == uniqueName; });
}

void GameConfiguration::IndexCards() {
    _cardsById.clear();
    for (const Ptr<CardSet>& set : CardCollection) {
        for (const Ptr<Card>& card : set->Cards)
            _cardsById.try_emplace(card->ResourceId.Id, card);
    }
}

Ptr<CardDefinition> GameConfiguration::FindCardDefinition(std::string_view name) const {
    auto found = std::ranges::find(CardDefinitions, name,
                                   [](const Ptr<CardDefinition>& definition) -> auto& { return definition->Name; });
    return found == CardDefinitions.end() ? nullptr : *found;
}
