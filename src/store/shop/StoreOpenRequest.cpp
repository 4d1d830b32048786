#include "store/shop/StoreOpenRequest.h"

#include <algorithm>

#include "config/GameManager.h"
#include "store/shop/ShopAccess.h"

namespace {

using Request = StoreOpenRequest;
using TextPair = std::pair<std::string_view, const char*>;

constexpr TextPair TitlesOfFilters[] = {
    {Request::FILTER_UMBRATH, "set.9.name"}, {Request::FILTER_KARSITH, "set.8.name"},
    {Request::FILTER_QUELLIN, "set.6.name"}, {Request::FILTER_BRENNACH, "set.2.name"},
    {Request::FILTER_ZVQ, "set.4.name"},     {Request::FILTER_PUZZLE, "story.puzzles.name"},
    {Request::FILTER_CORE, "set.1.name"},    {Request::FILTER_VARDEN, "set.3.name"},
    {Request::FILTER_TOLMERE, "set.5.name"}, {Request::FILTER_SORVANE, "set.7.name"},
    {Request::FILTER_MULTI, "set.998.name"},
};

constexpr TextPair FiltersOfCampaigns[] = {{"Brennach", Request::FILTER_BRENNACH},
                                           {"ZVQ", Request::FILTER_ZVQ},
                                           {"Quellin", Request::FILTER_QUELLIN},
                                           {"Puzzles", Request::FILTER_PUZZLE}};

}  // namespace

StoreOpenRequest StoreOpenRequest::GetPacksRequest() {
    StoreOpenRequest request{.Tags = {"Pack"}, .Category = ShopCategory::Packs};
    auto isOfNewestSet = [](const Ptr<CatalogItem>& item) { return item->HasTag(FILTER_UMBRATH); };
    // The newest set on sale comes first.
    if (!ShopAccess::Service() || std::ranges::any_of(request.UnownedItems(), isOfNewestSet))
        request.Filters = {FILTER_UMBRATH, FILTER_CORE,    FILTER_VARDEN, FILTER_TOLMERE,
                           FILTER_SORVANE, FILTER_KARSITH, FILTER_MULTI};
    else
        request.Filters = {FILTER_KARSITH, FILTER_CORE, FILTER_VARDEN, FILTER_TOLMERE, FILTER_SORVANE, FILTER_MULTI};
    return request;
}

StoreOpenRequest StoreOpenRequest::GetCorePacksRequest() {
    return {.Tags = {"Pack"}, .Filters = {FILTER_CORE}};
}

StoreOpenRequest StoreOpenRequest::GetStoryRequest(int32_t campaignId) {
    StoreOpenRequest request{.Tags = {"Story", "Puzzle"}};
    auto campaign = campaignId != 0 ? FindById(GameManager::Instance().Config->Campaigns, campaignId) : nullptr;
    for (const auto& [name, filter] : FiltersOfCampaigns) {
        if (campaign && campaign->ResourceId.UniqueName == name) {
            request.Filters.assign(1, filter);
            return request;
        }
        request.Filters.push_back(filter);
    }
    request.Category = ShopCategory::Stories;
    return request;
}

StoreOpenRequest StoreOpenRequest::GetSpecialRequest(const std::string& itemKey) {
    return {.Tags = {"Special"}, .SelectedItemKey = itemKey, .Category = ShopCategory::SpecialOffers};
}

StoreOpenRequest StoreOpenRequest::GetEventTicketsRequest(bool showArrows) {
    return {.Tags = {"EventTicket"}, .Category = ShopCategory::Tickets, .ShowArrows = showArrows};
}

StoreOpenRequest StoreOpenRequest::OfCategory(ShopCategory category) {
    switch (category) {
        case ShopCategory::Packs:
            return GetPacksRequest();
        case ShopCategory::SpecialOffers:
            return GetSpecialRequest("");
        case ShopCategory::Stories:
            return GetStoryRequest(0);
        case ShopCategory::Tickets:
            return GetEventTicketsRequest(true);
        default:
            return {};
    }
}

std::vector<Ptr<CatalogItem>> StoreOpenRequest::UnownedItems() const {
    Ref<Shop> shop = ShopAccess::Service();
    if (!shop)
        return {};
    std::vector<Ptr<CatalogItem>> items = shop->GetFilteredCatalogItems(Tags);
    std::erase_if(items, [](const auto& item) { return item->itemState == IChannelCatalogItemState::Owned; });
    return items;
}

std::string StoreOpenRequest::GetLocKeyForFilter(std::string_view filter) {
    auto found = std::ranges::find(TitlesOfFilters, filter, &TextPair::first);
    return found == std::end(TitlesOfFilters) ? "" : found->second;
}
