#pragma once

#include <string_view>
#include <vector>

#include "localserver/shop/ShopOffer.h"

namespace LocalServer {

// In gold, for one, however many are bought. Arenas and events take as much in place of a ticket.
constexpr int64_t PackPrice = 80;
constexpr int64_t TicketPrice = 110;

// Made from the content that the client ships, in the order in which the shop shows it.
const std::vector<ShopOffer>& ShopOffers();
// None for an unknown key.
const ShopOffer* FindOffer(std::string_view key);

}  // namespace LocalServer
