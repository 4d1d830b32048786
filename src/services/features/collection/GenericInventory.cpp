#include "services/features/collection/GenericInventory.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"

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

void GenericInventory::Abort() {
    PolledService::Abort();
    _currentRequest.Abort();
    SelectNext();
}

// --- What is selected ---

auto GenericInventory::Find(const std::string& category) const -> const CategoryData* {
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
    if (_currentRequest.IsInFlight())
        return _nextRequests.push_back([=, this] { SetSelected(category, itemKey, callback); });
    const CategoryData* data = Find(category);
    if (!data || !Lists::Contains(data->available, itemKey))
        return callback(HTTPUtils::Failed(ResultCode::ClientError));
    if (!ServiceAction::IsAllowed(*this))
        return callback(HTTPUtils::Failed(ResultCode::ClientHttpErrorUnknown));
    _currentRequest.Post(
        *this, "setSelected", SetSelectedRequest{category, itemKey}, [=, this](const HTTPUtils::BaseResult& answer) {
            if (answer.resultCode != ResultCode::Ok)
                ServiceAction::ReportFailure(*this);
            else if (auto* changed = Lists::Find(_document.categories, category, &CategoryData::category))
                changed->selected = itemKey;
            callback(answer);
            SelectNext();
        });
}

void GenericInventory::SelectNext() {
    while (!_nextRequests.empty() && !_currentRequest.IsInFlight()) {
        auto next = std::move(_nextRequests.front());
        _nextRequests.pop_front();
        next();
    }
}
