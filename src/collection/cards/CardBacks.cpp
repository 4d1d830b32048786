/*
 * Turns the inventory's category of card backs into an ordered list and answers questions about
 * single keys. Each call reads the category anew through Category(), so nothing is kept here in
 * between.
 */
#include "collection/cards/CardBacks.h"

#include "config/GameManager.h"
#include "config/looks/CardSharedGraphics.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"

namespace CardBacks {

static GenericInventoryCategory Category() {
    const auto& categories = ServicesManager::Instance()->GenericInventory->Categories();
    auto found = std::ranges::find(categories, CardBackCategoryName_, &GenericInventoryCategory::category);
    // When no category has that name an empty one is returned, so the list is empty and no key is
    // available.
    return found == categories.end() ? GenericInventoryCategory() : *found;
}

// With A, B, C, D configured, D, B, A available, C locked and B selected, the result is B, A, D,
// C.
std::vector<Entry> List() {
    const GenericInventoryCategory category = Category();
    const CardSharedGraphics& graphics = *GameManager::Instance().Config->CardSharedGraphics;
    std::vector<Entry> entries, locked;
    if (!category.selected.empty())
        entries.push_back({.Key = category.selected, .IsSelected = true});
    for (const Ptr<CardBackData>& back : graphics.CardBackDataList) {
        // The loop runs over data, so a key is matched by the data it resolves to.
        auto isKeyOfBack = [&](const std::string& key) { return graphics.FindCardBackData(key) == back; };
        if (auto owned = std::ranges::find_if(category.available, isKeyOfBack); owned != category.available.end()) {
            if (*owned != category.selected)
                entries.push_back({.Key = *owned});
        } else if (auto key = std::ranges::find_if(category.locked, isKeyOfBack); key != category.locked.end()) {
            locked.push_back({.Key = *key, .IsLocked = true});
        }
    }
    entries.insert(entries.end(), locked.begin(), locked.end());
    return entries;
}

std::string Selected() {
    return Category().selected;
}

bool IsAvailable(const std::string& key) {
    return std::ranges::count(Category().available, key) > 0;
}

}  // namespace CardBacks
