#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "config/cards/CardCopies.h"
#include "localserver/LocalBackend.h"

struct Card;
struct FixedCollection;

namespace LocalServer {

// What an account owns. Everything that services grant, sell or take goes through here, so that they agree.
class Possessions {
public:
    Possessions(LocalBackend& backend, std::string ouid) : _backend(backend), _ouid(std::move(ouid)) {}

    LocalBackend& Backend() const { return _backend; }
    const std::string& Ouid() const { return _ouid; }

    // What a new player begins with.
    void GiveStart();

    int64_t Amount(Currency currency) const { return Owned().Of(currency); }
    void Add(Currency currency, int64_t amount);
    // False, and nothing is taken, when there is too little.
    bool Spend(Currency currency, int64_t amount);
    // Follows from the experience.
    int32_t Level() const;

    // --- Cards, by the id of their content ---

    // Only these can be owned and put into decks.
    static bool CanBeCollected(const Card& card);
    CardCopies CopiesOf(int32_t card) const;
    void AddCards(int32_t card, int64_t count, bool isPremium = false);
    const std::map<int32_t, OwnedCopies>& Cards() const { return Owned().cards; }
    bool HasAllOf(const FixedCollection& collection) const;

    // --- Cosmetics, by category and key ---

    // As the client knows it: the card back "Hearth", as older state files and offers name it, is "cardback_hearth".
    static std::string ItemKey(std::string_view category, std::string_view key);
    bool HasItem(const std::string& category, std::string_view key) const;
    void AddItem(const std::string& category, std::string_view key, ItemOrigin origin = ItemOrigin::Gift);
    bool IsBought(const std::string& category, std::string_view key) const;

    // --- Packages that wait to be opened, by their bundle key ---

    int64_t Packages(const std::string& bundleKey) const;
    // The client is told of new ones.
    void AddPackages(const std::string& bundleKey, int64_t count);
    // The lesson about the shop, in which the player buys a pack, is over.
    bool IsShopOpen() const;
    // For packages that are no purchase: they wait until the lesson about the shop is over.
    void GivePackages(const std::string& bundleKey, int64_t count);
    // Adds the packages that have waited for it, and some for a start.
    void EndShopLesson();

private:
    void NoteCompleteCollections();
    const Belongings& Owned() const { return _backend.AccountOf(_ouid).owned; }
    const std::map<std::string, ItemOrigin>& Items(const std::string& category) const;
    Belongings& ChangeOwned() { return _backend.ChangeAccount(_ouid).owned; }

    LocalBackend& _backend;
    const std::string _ouid;
};

}  // namespace LocalServer
