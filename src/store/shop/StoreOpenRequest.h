#pragma once

#include <cstdint>
#include <string>

// What the purchase picker shall show.
// STAND-IN
struct StoreOpenRequest {
    static StoreOpenRequest GetPacksRequest() { return {}; }
    static StoreOpenRequest GetSpecialRequest(const std::string& /*itemKey*/) { return {}; }
    static StoreOpenRequest GetEventTicketsRequest(bool /*showArrows*/) { return {}; }
    static StoreOpenRequest GetStoryRequest(int32_t /*campaignId*/) { return {}; }
};
