#pragma once

#include <string>

// The ways from everywhere to what the player buys, owns and is given.
namespace ShopRoutes {

void HandleOnPromoPanelPacks();
void HandleOnSpecialOffers(const std::string& itemKey);
void HandleOnTickets();
// To the player's packs, or to those that can be bought.
void HandleOnPackOpen();
void HandleOnDeck();

bool HasPendingRewards();
void GoToRewards();
// A purchase may bring rewards.
void HandleOnPurchaseSuccess();

}  // namespace ShopRoutes
