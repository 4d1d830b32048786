#include "localserver/collection/Possessions.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "services/core/OnboardingProgress.h"

namespace LocalServer {

JsonValue& Possessions::ChangeOwned(std::string_view kind) {
    return _backend.ChangeState("accounts", _ouid).Member("owned").Member(kind);
}

// Enough to try everything once.
void Possessions::GiveStart() {
    Add("gold", 1000);
    Add("gems", 1200);
    Add("tickets", 3);
}

void Possessions::Add(std::string_view currency, int64_t amount) {
    // What the purse and the gem jar hold. Who has more from before keeps it.
    constexpr int64_t Most = 99'999;
    const int64_t before = Amount(currency);
    const bool isLimited = amount > 0 && (currency == "gold" || currency == "gems");
    ChangeOwned(currency) = isLimited ? std::max(before, std::min(before + amount, Most)) : before + amount;
}

bool Possessions::Spend(std::string_view currency, int64_t amount) {
    if (amount < 0 || Amount(currency) < amount)
        return false;
    Add(currency, -amount);
    return true;
}

CardCopies Possessions::CopiesOf(int32_t card) const {
    const JsonValue& copies = Cards()[std::to_string(card)];
    return {copies["regular"].AsInt(), copies["premium"].AsInt()};
}

void Possessions::AddCards(int32_t card, int64_t count, bool isPremium) {
    JsonValue& copies = ChangeOwned("cards").Member(std::to_string(card)).Member(isPremium ? "premium" : "regular");
    copies = std::max<int64_t>(0, copies.AsInt() + count);
}

std::string Possessions::ItemKey(std::string_view category, std::string_view key) {
    bool isBareBack = category == "cardback" && !key.starts_with("cardback_");
    return isBareBack ? "cardback_" + Text::ToLower(key) : std::string(key);
}

bool Possessions::HasItem(std::string_view category, std::string_view key) const {
    for (const auto& [owned, value] : Owned()["items"][category].Members()) {
        if (ItemKey(category, owned) == ItemKey(category, key))
            return true;
    }
    return false;
}

void Possessions::AddItem(std::string_view category, std::string_view key, Reason reason) {
    ChangeOwned("items").Member(category).Set(ItemKey(category, key),
                                              reason == Reason::Purchase ? JsonValue("bought") : JsonValue(true));
}

bool Possessions::IsBought(std::string_view category, std::string_view key) const {
    return Owned()["items"][category][ItemKey(category, key)].AsText() == "bought";
}

void Possessions::AddPackages(std::string_view bundleKey, int64_t count) {
    JsonValue& packages = ChangeOwned("packages").Member(bundleKey);
    packages = std::max<int64_t>(0, packages.AsInt() + count);
    if (count > 0)
        _backend.Push(_ouid, "packages", "{}");
}

bool Possessions::IsShopOpen() const {
    return _backend.State("accounts")[_ouid]["onboardingProgressFlags"].AsInt() &
           BitOf(OnboardingProgressType::IsShopTutorialComplete);
}

void Possessions::GivePackages(std::string_view bundleKey, int64_t count) {
    if (IsShopOpen())
        return AddPackages(bundleKey, count);
    JsonValue& waiting = ChangeOwned("laterPackages").Member(bundleKey);
    waiting = waiting.AsInt() + count;
}

void Possessions::EndShopLesson() {
    AddPackages("cardpack_core", 3);
    const JsonValue waiting = std::exchange(ChangeOwned("laterPackages"), JsonValue());
    for (const auto& [key, count] : waiting.Members())
        AddPackages(key, count.AsInt());
}

}  // namespace LocalServer
