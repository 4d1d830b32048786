/*
 * Lists the described fields of the configuration and finds cards, definitions and practice decks
 * in them. Searches by name walk through the card sets; the search by id uses an index once
 * IndexCards has built it. Nothing here renews that index, so IndexCards has to run again after
 * CardCollection changes. StoredClassName stands apart and turns a class's name into its stored
 * form.
 */
#include "config/GameConfiguration.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"

DESCRIBE(GameConfiguration) {
    FIELDS(Properties, CardSharedGraphics, Zones, PlayerDefinitions, CardDefinitions, CardCollection, CardFxDefaults,
           CardFxDefinitions, CardFxDefinitionLookups, Campaigns, Scenarios, Doinkers, MatchDialogues, Quests,
           Cinematics, CustomDecks, AiOpponents);
    FIELD(CommonAiWeights, NotBinary);
    FIELDS(MenuBackgrounds, DeckArt, DeckInfo, Titles, LaneDisplays);
    FIELD(LaneTriggers, NotBinary);
    FIELDS(SoloArenaData, AvatarCollection, BoardVisuals, AudioPlaybackData, ContentPackData);
}

// One entry for each lane type, each with an object of its own, so no entry is null and a change
// to one lane does not show in another.
std::vector<Ptr<LaneTrigger>> GameConfiguration::EmptyLaneTriggers() {
    std::vector<Ptr<LaneTrigger>> triggers(static_cast<size_t>(CardLaneType::Count));
    for (Ptr<LaneTrigger>& trigger : triggers)
        trigger = Make<LaneTrigger>();
    return triggers;
}

// Goes through the sets in order and stops at the first match; if none fits, the result is null.
template <class Matches>
Ptr<Card> GameConfiguration::FindCard(Matches matches) const {
    for (const Ptr<CardSet>& set : CardCollection) {
        if (auto found = Lists::FindIf(set->Cards, [&](const Ptr<Card>& card) { return matches(*card); }))
            return found;
    }
    return nullptr;
}

Ptr<Card> GameConfiguration::FindCardById(int32_t id) const {
    // Before IndexCards has run, the slower walk through the sets still finds the card, so lookups
    // do not depend on the index being there.
    if (_cardsById.empty())
        return FindCard([&](const Card& card) { return card.ResourceId.Id == id; });
    return Lists::ValueAt(_cardsById, id);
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
        // try_emplace keeps the first card of a repeated id, which is the one FindCard would
        // return; plain assignment would leave the last and make the two ways disagree.
        for (const Ptr<Card>& card : set->Cards)
            _cardsById.try_emplace(card->ResourceId.Id, card);
    }
}

Ptr<CardDefinition> GameConfiguration::FindCardDefinition(std::string_view name) const {
    return Lists::Find(CardDefinitions, name, &CardDefinition::Name);
}

Ptr<CustomDeck> GameConfiguration::PickRandomPracticeDeck(DeckDifficulty deckDifficulty,
                                                          RandomIntegerGenerator& randomGenerator) const {
    std::vector<Ptr<CustomDeck>> candidates;
    std::ranges::copy_if(CustomDecks, std::back_inserter(candidates), [&](const Ptr<CustomDeck>& deck) {
        // One preset of the wanted difficulty is enough. The whole custom deck is returned, so the
        // caller still has to pick that preset from it.
        return deck->AvailableInPractice && Lists::Contains(deck->Decks, deckDifficulty, &PresetDeck::Difficulty);
    });
    if (candidates.empty()) {
        Log::Error("No practice deck for specified difficulty " + ToString(deckDifficulty));
        return nullptr;
    }
    // The upper bound is the last index: three candidates give a range from 0 to 2. The empty list
    // was dealt with above, where the bound would have been -1.
    return candidates[randomGenerator.GenerateInRange(0, static_cast<int32_t>(candidates.size()) - 1)];
}

// Dots between nested names become plus signs, and a prefix is added unless the outermost class is
// in the list. "A.B" becomes "A+B" behind the prefix, while "DeckInfo.B" becomes just
// "DeckInfo+B".
std::string StoredClassName(const ClassInfo& info) {
    // Nearly all classes share one namespace.
    static constexpr std::string_view WithoutNamespace[] = {"DeckInfo"};
    // Has to be found before the dots are replaced. The replacement keeps the length, so the
    // position stays right; without a dot it is npos, and substr then takes the whole name.
    size_t outermost = info.Name().find('.');
    std::string name = info.Name();
    std::ranges::replace(name, '.', '+');
    bool isBare = Lists::Contains(WithoutNamespace, name.substr(0, outermost));
    return isBare ? name : "QUVRA." + name;
}
