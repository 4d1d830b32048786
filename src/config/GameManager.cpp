#include "config/GameManager.h"

#include "base/ClassWide.h"

GameManager& GameManager::Instance() {
    static ClassWide<GameManager> instance;
    return *instance;
}

Ptr<Card> GameManager::GetCard(int32_t id) const {
    return Config ? Config->FindCardById(id) : nullptr;
}

Ptr<Card> GameManager::GetCard(std::string_view name) const {
    return Config ? Config->FindCardByName(name) : nullptr;
}
