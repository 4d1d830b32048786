/*
 * Answers questions about the player's cosmetic items from the last fetched document, and changes
 * what is selected. The lookups go through Find and read `_document`, so they need no call.
 * SetSelected checks the wish against the same document, posts it, and writes the new selection
 * into the document once the backend has agreed.
 */
#include "services/features/collection/GenericInventory.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "services/core/PubSub.h"
#include "services/core/ServiceAction.h"
#include "services/core/ServicePlace.h"
#include "services/core/WhileConnected.h"

static const ServicePlaceOf<GenericInventory> genericInventoryPlace(ServiceEnum::GenericInventory,
                                                                    &ServicesManager::GenericInventory);

namespace {

struct SetSelectedRequest {
    DESCRIBED(SetSelectedRequest)

    std::string category;
    std::string itemKey;
};

DESCRIBE(SetSelectedRequest, category, itemKey);

}  // namespace

DESCRIBE(GenericInventoryCategory, category, selected, available, locked, descriptions);
DESCRIBE(GenericInventoryResponse, categories);
DESCRIBE(GenericInventory) {}

// --- The fetch ---

std::string GenericInventory::GetUrlPath() const {
    return Format("fetch?lang={0}", ServicesManager::Instance()->LocalizedLanguage());
}

void GenericInventory::OnDocument() {
    PubSub::CreatePushNotification("generic_inventory_refresh");
}

// --- What is selected ---

auto GenericInventory::Find(const std::string& category) const -> const CategoryData* {
    // The result points into `_document`, so it must not be kept beyond the current call: the next
    // fetch may replace the categories.
    return Lists::Find(_document.categories, category, &CategoryData::category);
}

std::string GenericInventory::GetSelected(const std::string& category) const {
    const CategoryData* found = Find(category);
    return found ? found->selected : "";
}

std::vector<std::string> GenericInventory::GetAvailable(const std::string& category) const {
    const CategoryData* found = Find(category);
    return found ? found->available : std::vector<std::string>();
}

std::vector<SelectedItem> GenericInventory::GetSelectedCategories() const {
    std::vector<SelectedItem> items;
    for (const CategoryData& data : _document.categories)
        items.push_back({data.category, data.selected});
    return items;
}

void GenericInventory::SetSelected(const std::string& category, const std::string& itemKey,
                                   std::function<void(const HTTPUtils::BaseResult& answer)> callback) {
    const CategoryData* data = Find(category);
    // Fails at once, before SetSelected returns and without a call to the backend. Before the
    // first fetch there are no categories, so every wish ends here.
    if (!data || !Lists::Contains(data->available, itemKey))
        return callback(HTTPUtils::Failed(ResultCode::ClientError));
    auto take = WhileConnected([=, this](const HTTPUtils::BaseResult& answer) {
        if (answer.resultCode != ResultCode::Ok)
            return ServiceAction::ReportFailure(*this);
        NoteChange();
        // Searched anew instead of using `data` from above, because a fetch may have replaced the
        // categories while the call was under way.
        for (CategoryData& each : _document.categories) {
            if (each.category == category)
                each.selected = itemKey;
        }
    });
    // The category names the queue: when the player picks two avatars quickly, the calls leave in
    // that order, and the later pick is the one that stays.
    PostInTurn(category, "setSelected", SetSelectedRequest{category, itemKey},
               [=](const HTTPUtils::BaseResult& answer) {
                   // The document is changed first, so that a callback that asks GetSelected gets
                   // the new item.
                   take(answer);
                   callback(answer);
               });
}
