/*
 * Holds one configuration at a time and answers look-ups from it. Both ways of loading first put a
 * new, empty configuration in place. Initialize hands back a load that the caller still has to
 * drive, while InitializeForSim has read everything when it returns. Look-ups before either call
 * answer none or an empty list.
 */
#include "config/GameManager.h"

#include "base/ClassWide.h"
#include "base/Log.h"
#include "config/loading/GameConfigurationLoad.h"

GameManager& GameManager::Instance() {
    static ClassWide<GameManager> instance;
    return *instance;
}

std::unique_ptr<GameConfigurationLoad> GameManager::Initialize() {
    Config = Make<GameConfiguration>();
    return Config->LoadGameConfigurationAtRuntime();
}

void GameManager::InitializeForSim() {
    Config = Make<GameConfiguration>();
    Config->LoadSourceGameConfiguration();
}

Ptr<Card> GameManager::GetCard(int32_t id) const {
    return Config ? Config->FindCardById(id) : nullptr;
}

Ptr<Card> GameManager::GetCard(std::string_view name) const {
    return Config ? Config->FindCardByName(name) : nullptr;
}

std::vector<Ptr<Card>> GameManager::GetCollectionCardList() const {
    std::vector<Ptr<Card>> cards;
    if (Config) {
        for (const Ptr<CardSet>& set : Config->CardCollection)
            cards.insert(cards.end(), set->Cards.begin(), set->Cards.end());
    }
    return cards;
}

Ptr<CardDefinition> GameManager::LookUpCardDefinition(int32_t cardId) const {
    // Goes from id to card, then by the card's definition name to the definition. Only an unknown
    // id is logged here; a card whose definition is not found gives none without a line.
    if (Ptr<Card> card = GetCard(cardId))
        return LookUpCardDefinition(card);
    Log::Error("LookUpCardDefinition failed to find cardId: " + std::to_string(cardId));
    return nullptr;
}

Ptr<CardDefinition> GameManager::LookUpCardDefinition(const Ptr<Card>& card) const {
    if (card)
        return Config ? Config->FindCardDefinition(card->Definition) : nullptr;
    Log::Error("LookUpCardDefinition not passed valid card");
    return nullptr;
}

Ptr<LaneTrigger> GameManager::GetLane(CardLaneType laneType) const {
    // The lane type is the index. As size_t a negative value becomes huge, so one comparison turns
    // away both ends.
    auto index = static_cast<size_t>(laneType);
    return Config && index < Config->LaneTriggers.size() ? Config->LaneTriggers[index] : nullptr;
}

Ptr<Scenario> GameManager::FindScenario(int32_t lookupHash) const {
    return Config ? FindById(Config->Scenarios, lookupHash) : nullptr;
}
