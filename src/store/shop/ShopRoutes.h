#pragma once

#include <string>

// The ways from everywhere to what the player buys, owns and is given.
namespace ShopRoutes {

// These three open the shop over the current screen, at packs, at one offer, and at tickets.
void HandleOnPromoPanelPacks();
void HandleOnSpecialOffers(const std::string& itemKey);
void HandleOnTickets();
// Leads to the player's packs, or to the shop when there are none.
void HandleOnPackOpen();
// Leads to the collection.
void HandleOnDeck();

bool HasPendingRewards();
void GoToRewards();
// Leads to the rewards that a purchase may have brought.
void HandleOnPurchaseSuccess();

}  // namespace ShopRoutes
