#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "config/cards/CardCopies.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// What an account owns. Everything that services grant, sell or take goes through here, so that they agree.
class Possessions {
public:
    Possessions(LocalBackend& backend, std::string ouid) : _backend(backend), _ouid(std::move(ouid)) {}

    LocalBackend& Backend() const { return _backend; }
    const std::string& Ouid() const { return _ouid; }

    // What a new player begins with.
    void GiveStart();

    // --- "gold", "gems", "tickets", "xp" ---

    int64_t Amount(std::string_view currency) const { return Owned()[currency].AsInt(); }
    void Add(std::string_view currency, int64_t amount);
    // False, and nothing is taken, when there is too little.
    bool Spend(std::string_view currency, int64_t amount);

    // --- Cards, by the id of their content ---

    CardCopies CopiesOf(int32_t card) const;
    void AddCards(int32_t card, int64_t count, bool isPremium);
    // {"-724377659": {"regular": 2, "premium": 1}}
    const JsonValue& Cards() const { return Owned()["cards"]; }

    // --- Cosmetics, by category and key ---

    enum class Reason : uint8_t { Gift, Purchase };
    // As the client knows it: the card back "Hearth", as older state files and offers name it, is "cardback_hearth".
    static std::string ItemKey(std::string_view category, std::string_view key);
    bool HasItem(std::string_view category, std::string_view key) const;
    void AddItem(std::string_view category, std::string_view key, Reason reason = Reason::Gift);
    bool IsBought(std::string_view category, std::string_view key) const;

    // --- Packages that wait to be opened, by their bundle key ---

    int64_t Packages(std::string_view bundleKey) const { return Owned()["packages"][bundleKey].AsInt(); }
    // The client is told of new ones.
    void AddPackages(std::string_view bundleKey, int64_t count);
    // The player has bought a pack there.
    bool IsShopOpen() const;
    // Those that are no purchase wait until the lesson about the shop, in which the player buys one, is over.
    void GivePackages(std::string_view bundleKey, int64_t count);
    // With some for a start.
    void EndShopLesson();

private:
    const JsonValue& Owned() const { return _backend.State("accounts")[_ouid]["owned"]; }
    JsonValue& ChangeOwned(std::string_view kind);

    LocalBackend& _backend;
    const std::string _ouid;
};

}  // namespace LocalServer
