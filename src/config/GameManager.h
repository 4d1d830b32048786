#pragma once

#include <memory>

#include "config/GameConfiguration.h"

class GameConfigurationLoad;

// Holds the live configuration and answers what the client asks of it.
class GameManager {
public:
    static GameManager& Instance();

    // Begins with empty content. The caller drives the load to its end.
    std::unique_ptr<GameConfigurationLoad> Initialize();
    // Reads the source form on the spot.
    void InitializeForSim();
    // False when a load that has ended came to nothing.
    bool HasCards() const { return Config && !Config->CardCollection.empty(); }

    Ptr<Card> GetCard(int32_t id) const;
    Ptr<Card> GetCard(std::string_view name) const;
    // Each set after the other; a card of two sets stands in the list twice.
    std::vector<Ptr<Card>> GetCollectionCardList() const;
    Ptr<CardDefinition> LookUpCardDefinition(int32_t cardId) const;
    Ptr<CardDefinition> LookUpCardDefinition(const Ptr<Card>& card) const;
    // None when content has no lane triggers.
    Ptr<LaneTrigger> GetLane(CardLaneType laneType) const;
    Ptr<Scenario> FindScenario(int32_t lookupHash) const;

    // None until content is first loaded.
    Ptr<GameConfiguration> Config;

    // Chosen for matches of developers; none by default.
    Ptr<Deck> SelectedDeck;
    Ptr<Deck> AiOpponentSelectedDeck;
};
