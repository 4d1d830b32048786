#pragma once

#include <string_view>
#include <vector>

#include "localserver/shop/ShopOffer.h"

namespace LocalServer {

// Made from the content that the client ships, in the order in which the shop shows it.
const std::vector<ShopOffer>& ShopOffers();
// None for an unknown key.
const ShopOffer* FindOffer(std::string_view key);

}  // namespace LocalServer
