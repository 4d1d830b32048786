/*
 * Reads and changes what one account owns: currencies, cards, cosmetics and packages. An object
 * holds just the backend and the account id, so each call looks the account up afresh: reads go
 * through Owned, changes through ChangeOwned. The steps lean on each other: Spend takes through
 * Add, taking cards away first notes complete collections as items, and packages given before the
 * shop lesson wait in a list of their own until EndShopLesson hands them over.
 */
#include "localserver/collection/Possessions.h"

#include <algorithm>
#include <utility>

#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "config/cards/Card.h"
#include "config/cards/FixedCollection.h"
#include "config/modes/ProfileUtils.h"
#include "localserver/Content.h"
#include "services/core/OnboardingProgress.h"

namespace LocalServer {

// Gives a new player enough to try everything once.
void Possessions::GiveStart() {
    Add(Currency::gold, 1000);
    Add(Currency::gems, 1200);
    Add(Currency::tickets, 3);
}

void Possessions::Add(Currency currency, int64_t amount) {
    // What the purse and the gem jar hold. Who has more from before keeps it.
    constexpr int64_t Most = 99'999;
    int64_t& owned = ChangeOwned().Of(currency);
    // Taking away and the other currencies know no limit. There is no floor either, so whoever
    // takes must check the amount first, as Spend does.
    const bool isLimited = amount > 0 && (currency == Currency::gold || currency == Currency::gems);
    // With 99,500 gold, adding 1,000 gives 99,999. With 120,000 the inner min gives 99,999, and
    // max keeps the 120,000.
    owned = isLimited ? std::max(owned, std::min(owned + amount, Most)) : owned + amount;
}

bool Possessions::Spend(Currency currency, int64_t amount) {
    // A negative amount would turn into a gift at the sign change below.
    if (amount < 0 || Amount(currency) < amount)
        return false;
    Add(currency, -amount);
    return true;
}

int32_t Possessions::Level() const {
    // Computed on each call and stored nowhere, so adding experience is enough to raise the level.
    return ProfileUtils::CalculateXpData(static_cast<int32_t>(Amount(Currency::xp))).Lvl;
}

bool Possessions::CanBeCollected(const Card& card) {
    const bool isShown = card.Production && (card.AlwaysVisibleInCollection() || card.VisibleInCollectionWhenOwned());
    const int32_t base = card.AlternateOfCard.resourceId;
    if (!isShown || base == 0)
        return isShown;
    // Clients refuse a collection that has another picture of a card, but not the card itself.
    const Ptr<Card> original = Content().FindCardById(base);
    // The original must pass the same test, and an original that is not found makes the picture
    // uncollectable.
    return original && CanBeCollected(*original);
}

CardCopies Possessions::CopiesOf(int32_t card) const {
    const auto copies = Cards().find(card);
    return copies == Cards().end() ? CardCopies() : CardCopies{copies->second.regular, copies->second.premium};
}

void Possessions::AddCards(int32_t card, int64_t count, bool isPremium) {
    // Must come before the copies go down, since afterwards the collection may no longer be
    // complete.
    if (count < 0)
        NoteCompleteCollections();
    OwnedCopies& owned = ChangeOwned().cards[card];
    int64_t& copies = isPremium ? owned.premium : owned.regular;
    // Taking 3 of 1 copy leaves 0, not -2. The entry stays in the map even then.
    copies = std::max<int64_t>(0, copies + count);
}

bool Possessions::HasAllOf(const FixedCollection& collection) const {
    return std::ranges::all_of(collection.Cards, [&](const FixedCollection::Line& line) {
        const CardCopies copies = CopiesOf(MurmurHash3::Hash(line.CardName));
        // A premium collection counts premium copies alone, any other counts both kinds together.
        return (collection.IsPremium ? copies.Premium : copies.Total()) >= line.Copies;
    });
}

// The shop goes by these notes: what a complete collection has unlocked stays open when cards of it are melted.
void Possessions::NoteCompleteCollections() {
    for (const FixedCollection& collection : FixedCollection::All()) {
        if (HasAllOf(collection))
            AddItem("collection", collection.Key);
    }
}

std::string Possessions::ItemKey(std::string_view category, std::string_view key) {
    bool isBareBack = category == "cardback" && !key.starts_with("cardback_");
    // "Hearth" becomes "cardback_hearth". A key that has the prefix stays as it is, so a second
    // pass changes nothing.
    return isBareBack ? "cardback_" + Text::ToLower(key) : std::string(key);
}

const std::map<std::string, ItemOrigin>& Possessions::Items(const std::string& category) const {
    static const std::map<std::string, ItemOrigin> none;
    const auto items = Owned().items.find(category);
    return items == Owned().items.end() ? none : items->second;
}

bool Possessions::HasItem(const std::string& category, std::string_view key) const {
    return std::ranges::any_of(Items(category), [&, wanted = ItemKey(category, key)](const auto& item) {
        // Stored keys are converted too, because older state files may hold the bare name.
        return ItemKey(category, item.first) == wanted;
    });
}

void Possessions::AddItem(const std::string& category, std::string_view key, ItemOrigin origin) {
    ChangeOwned().items[category][ItemKey(category, key)] = origin;
}

bool Possessions::IsBought(const std::string& category, std::string_view key) const {
    return Lists::ValueAt(Items(category), ItemKey(category, key)) == ItemOrigin::Bought;
}

int64_t Possessions::Packages(const std::string& bundleKey) const {
    const int64_t* count = Owned().packages.Find(bundleKey);
    return count ? *count : 0;
}

void Possessions::AddPackages(const std::string& bundleKey, int64_t count) {
    int64_t& packages = ChangeOwned().packages[bundleKey];
    packages = std::max<int64_t>(0, packages + count);
    if (count > 0)
        _backend.Push(_ouid, "packages", "{}");
}

bool Possessions::IsShopOpen() const {
    return _backend.AccountOf(_ouid).onboardingProgressFlags & BitOf(OnboardingProgressType::IsShopTutorialComplete);
}

void Possessions::GivePackages(const std::string& bundleKey, int64_t count) {
    if (IsShopOpen())
        return AddPackages(bundleKey, count);
    ChangeOwned().laterPackages[bundleKey] += count;
}

void Possessions::EndShopLesson() {
    AddPackages("cardpack_core", 3);
    // The exchange empties the list, so a second call would add the three core packs again, but
    // none that waited.
    for (const auto& [key, count] : std::exchange(ChangeOwned().laterPackages, {}))
        AddPackages(key, count);
}

}  // namespace LocalServer
