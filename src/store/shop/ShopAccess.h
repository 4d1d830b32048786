#pragma once

#include <optional>
#include <span>

#include "config/cards/DeckInfo.h"
#include "services/features/shop/Shop.h"

// What the windows of the store ask the services. All of it may be asked before those are there.
namespace ShopAccess {

Ref<Shop> Service();
// What is on sale, in the order of the catalog.
std::span<const Ptr<CatalogItem>> Items();
int32_t UpdateCounter();
// None until the profile is loaded.
std::optional<int32_t> Gold();
bool IsTutorialDue();

// Offers of decks are named "deck_" and the deck's type name.
inline constexpr std::string_view DeckPrefix = "deck_";
Ptr<DeckInfo> FindDeck(std::string_view itemKey);

}  // namespace ShopAccess
