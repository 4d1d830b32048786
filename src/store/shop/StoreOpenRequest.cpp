/*
 * Builds the requests that tell the purchase picker which items and tabs to show, and finds what
 * the player could still buy from them. OfCategory leads from a section of the store to the
 * builder for it. The builders for packs and stories take their tabs from CardSetGoods: sets with
 * packs go to the one, sets without to the other. UnownedItems asks the shop anew on each call, so
 * the same request can give another answer later.
 */
#include "store/shop/StoreOpenRequest.h"

#include <algorithm>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/modes/Goods.h"
#include "store/shop/ShopAccess.h"

namespace {

using Request = StoreOpenRequest;
using TextPair = std::pair<std::string_view, const char*>;

// Tabs of the shop that are no card sets.
constexpr TextPair TitlesOfOtherFilters[] = {{Request::FILTER_PUZZLE, "story.puzzles.name"},
                                             {Request::FILTER_MULTI, "set.998.name"}};

std::vector<TextPair> FiltersOfCampaigns() {
    std::vector<TextPair> campaigns;
    for (const CardSetGoods& set : CardSetGoods::All()) {
        if (!set.HasPacks())
            campaigns.emplace_back(set.Story.Campaign, set.Filter);
    }
    campaigns.emplace_back("Puzzles", Request::FILTER_PUZZLE);
    return campaigns;
}

}  // namespace

StoreOpenRequest StoreOpenRequest::GetPacksRequest() {
    StoreOpenRequest request{.Tags = {"Pack"}, .Category = ShopCategory::Packs};
    for (const CardSetGoods& set : CardSetGoods::All()) {
        if (set.HasPacks())
            request.Filters.push_back(set.Filter);
    }
    auto isOfNewestSet = [&](const Ptr<CatalogItem>& item) { return item->HasTag(request.Filters.back()); };
    // Without a shop service UnownedItems is empty, which would look as if the newest set had
    // nothing to sell, so the set is dropped only when there is a service.
    if (ShopAccess::Service() && std::ranges::none_of(request.UnownedItems(), isOfNewestSet))
        request.Filters.pop_back();
    // The newest set on sale comes first.
    std::ranges::rotate(request.Filters, request.Filters.end() - 1);
    // Added after the rotation, so that this tab stays last: A, B, C become C, A, B, Multi.
    request.Filters.push_back(FILTER_MULTI);
    return request;
}

StoreOpenRequest StoreOpenRequest::GetStoryRequest(int32_t campaignId) {
    StoreOpenRequest request{.Tags = {"Story", "Puzzle"}};
    // An id of 0 is not looked up and leaves the campaign null, which leads to the request for all
    // stories.
    auto campaign = campaignId != 0 ? FindById(GameManager::Instance().Config->Campaigns, campaignId) : nullptr;
    for (const auto& [name, filter] : FiltersOfCampaigns()) {
        if (campaign && campaign->ResourceId.UniqueName == name) {
            // Replaces the filters gathered so far, so that one tab is left. Category stays None
            // on this path.
            request.Filters = {filter};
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

// Goes by Tags alone; Filters play no part. Without a shop service the list is empty, and
// IsValidOpenRequest is then false.
std::vector<Ptr<CatalogItem>> StoreOpenRequest::UnownedItems() const {
    Ref<Shop> shop = ShopAccess::Service();
    if (!shop)
        return {};
    std::vector<Ptr<CatalogItem>> items = shop->GetFilteredCatalogItems(Tags);
    std::erase_if(items, [](const auto& item) { return item->itemState == IChannelCatalogItemState::Owned; });
    return items;
}

std::string StoreOpenRequest::GetLocKeyForFilter(std::string_view filter) {
    if (auto set = Lists::Find(CardSetGoods::All(), filter, &CardSetGoods::Filter))
        return set->NameKey();
    // Card sets are searched first, so a filter of theirs would win over an equal one in this
    // table.
    auto other = std::ranges::find(TitlesOfOtherFilters, filter, &TextPair::first);
    return other == std::end(TitlesOfOtherFilters) ? "" : other->second;
}
