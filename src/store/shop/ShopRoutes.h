#pragma once

#include <string>

// The ways from everywhere to what the player buys, owns and is given.
namespace ShopRoutes {

void HandleOnPromoPanelPacks();
void HandleOnSpecialOffers(const std::string& itemKey);
void HandleOnTickets();
// Leads to the player's packs, or to the shop when there are none.
void HandleOnPackOpen();
void HandleOnDeck();

bool HasPendingRewards();
void GoToRewards();
// Leads to the rewards that a purchase may have brought.
void HandleOnPurchaseSuccess();

}  // namespace ShopRoutes
