#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "localserver/collection/Possessions.h"

namespace LocalServer {

// One thing on sale for gold.
struct ShopOffer {
    // What the player gets, all of it for each copy.
    struct Content {
        enum class Kind : uint8_t { Packs, Currency, PremiumCard, Collection, Deck, CardBack, Title, Act } What;
        std::string Key = {};
        int64_t Count = 1;
        // In place of a key.
        Currency Money = {};
    };
    struct Label {
        std::string TextKey;
        // For texts with a place for them.
        int64_t Number = 0;
        int64_t OtherNumber = 0;
    };

    std::string Key;
    int64_t PriceGold = 0;
    std::vector<std::string> Tags;
    Label Title;
    Label Description;
    // Below the content folder.
    std::string Picture;
    std::vector<Content> Contents;
    // In the purchase view; without them, the title and the description.
    Label DetailsTitle = {};
    Label Details = {};
    // The key of an offer that has to be owned first.
    std::string UnlockedBy = {};
    // A line below the details.
    Label Inside = {};

    bool HasTag(std::string_view tag) const;
    // Cosmetics are bought once, and decks and collections as long as a card of them is missing.
    bool IsOwned(const Possessions& owned) const;
    // What the player would get: gold in place of titles and card backs that are owned already.
    std::vector<Content> ContentsFor(const Possessions& owned) const;
    // What is more than packs and currencies is also shown to the player, as a reward.
    void Deliver(LocalBackend& backend, const std::string& ouid, int64_t count) const;
};

}  // namespace LocalServer
