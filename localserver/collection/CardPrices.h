#pragma once

#include "config/cards/Card.h"

namespace LocalServer {

// In gems, for one copy.
struct CardPrices {
    int32_t Purchase;
    int32_t Sell;
    int32_t PremiumPurchase;
    int32_t PremiumSell;

    static const CardPrices& Of(const Card& card) {
        static constexpr CardPrices ByRarity[] = {
            {50, 5, 200, 50}, {100, 20, 400, 100}, {400, 100, 1600, 400}, {1200, 400, 4800, 1200}};
        return ByRarity[static_cast<size_t>(card.Rarity)];
    }
    // True also when only spare copies can be melted.
    static bool CanBeMelted(const Card& card) { return card.CanSell() || card.CanSellWhenOverInventoryLimit(); }
    int32_t ForPurchase(bool isPremium) const { return isPremium ? PremiumPurchase : Purchase; }
    int32_t ForSale(bool isPremium) const { return isPremium ? PremiumSell : Sell; }
};

}  // namespace LocalServer
