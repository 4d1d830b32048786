#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "services/features/shop/ShopCatalog.h"
#include "store/rewards/RewardsStateOrigin.h"

// The sections of the store, in the order in which the picker pages through them.
ENUM(ShopCategory, int32_t, None = -1, Packs, SpecialOffers, Stories, Tickets, Count);
ENUM(CurrencyType, int32_t, Gold);

// What the purchase picker shall show.
struct StoreOpenRequest {
    // The picker shows items that have any of these tags.
    std::vector<std::string> Tags;
    // Tags that are offered as tabs, in their order.
    std::vector<std::string> Filters = {};
    // The item whose purchase view opens at once.
    std::string SelectedItemKey = {};
    // Begins on the last page of the last filter, for a player who pages backwards.
    bool StartFarPage = false;
    ShopCategory Category = ShopCategory::None;
    bool ShowArrows = true;
    // Where rewards of a purchase lead back to.
    RewardsStateOrigin Origin = RewardsStateOrigin::Unknown;

    static StoreOpenRequest GetPacksRequest();
    static StoreOpenRequest GetCorePacksRequest() { return {.Tags = {"Pack"}, .Filters = {FILTER_CORE}}; }
    // Asks for that story, or for all stories when it is not on sale.
    static StoreOpenRequest GetStoryRequest(int32_t campaignId);
    static StoreOpenRequest GetSpecialRequest(const std::string& itemKey);
    static StoreOpenRequest GetEventTicketsRequest(bool showArrows = false);
    // Asks for a whole section of the store.
    static StoreOpenRequest OfCategory(ShopCategory category);

    // False when the player owns everything that would be shown.
    static bool IsValidOpenRequest(const StoreOpenRequest& request) { return !request.UnownedItems().empty(); }
    std::vector<Ptr<CatalogItem>> UnownedItems() const;

    // Empty for a tag that is no filter.
    static std::string GetLocKeyForFilter(std::string_view filter);

    static constexpr const char* FILTER_PUZZLE = "Puzzle";
    static constexpr const char* FILTER_CORE = "Core";
    static constexpr const char* FILTER_MULTI = "Multi";
};
