#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/ProfileRecords.h"

// One kind of cosmetic things, such as "avatar". All items go by their keys.
struct GenericInventoryCategory {
    DESCRIBED(GenericInventoryCategory)

    std::string category;
    std::string selected;
    std::vector<std::string> available;
    std::vector<std::string> locked;
    // Those of the items in `available`, in the same order; there may be fewer.
    std::vector<std::string> descriptions;
};

struct GenericInventoryResponse : HTTPUtils::BaseResult {
    DESCRIBED(GenericInventoryResponse, HTTPUtils::BaseResult)

    std::vector<GenericInventoryCategory> categories;
};

// What the player can dress up with: avatars, titles, card backs. Those who grant such things ask for a new fetch, and
// "generic_inventory_refresh" tells of each.
class GenericInventory : public BaseServicesFetch<GenericInventoryResponse> {
    DESCRIBED(GenericInventory, PolledService)

public:
    using CategoryData = GenericInventoryCategory;

    // Empty until the first fetch.
    const std::vector<CategoryData>& Categories() const { return _document.categories; }
    // Both are empty for an unknown category.
    std::string GetSelected(const std::string& category) const;
    std::vector<std::string> GetAvailable(const std::string& category) const;
    std::vector<SelectedItem> GetSelectedCategories() const;

    // Only what is available can be selected.
    void SetSelected(const std::string& category, const std::string& itemKey,
                     std::function<void(const HTTPUtils::BaseResult& answer)> callback);

private:
    std::string GetUrlPath() const override;
    void OnDocument() override;
    const CategoryData* Find(const std::string& category) const;
};
