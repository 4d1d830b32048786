/*
 * Serves the shop: it describes the offers to the player, sells them, and notes that the personal
 * offer was seen. The catalog is put together anew for each request from the fixed list of offers,
 * the player's possessions and the language. A purchase does not rely on what the catalog said: it
 * checks state, week and personal offer again, then takes the gold, and only then delivers.
 * Several functions work out an offer's place from its address, so they need the element of
 * ShopOffers() itself, not a copy.
 */
#include <algorithm>

#include "base/DateTime.h"
#include "base/Format.h"
#include "base/MurmurHash3.h"
#include "base/Plurals.h"
#include "base/Random.h"
#include "config/modes/Goods.h"
#include "localserver/Texts.h"
#include "localserver/shop/PersonalSale.h"
#include "localserver/shop/ShopOffers.h"
#include "localserver/shop/ShopPictures.h"

namespace LocalServer {

// Everything is paid with gold.

namespace {

std::string Text(const ShopOffer::Label& label, const std::string& language) {
    // The plural rules are set apart from the call that formats, so they have to be switched to
    // this language before it.
    Plurals::SetLanguage(language);
    return FormatLocalized(Texts::Get(language, label.TextKey), label.Number, label.OtherNumber);
}

// --- The personal offer ---

// One of the known kinds, or the hash of what it is.
int32_t TypeOf(const ShopOffer::Content& content) {
    using Kind = ShopOffer::Content::Kind;
    using enum ContentEntryType;
    switch (content.What) {
        case Kind::Currency:
            // Any money that is neither gold nor gems counts as event tickets.
            return static_cast<int32_t>(content.Money == Currency::gold   ? Gold
                                        : content.Money == Currency::gems ? SoulGem
                                                                          : EventTicket);
        case Kind::PremiumCard:
            return static_cast<int32_t>(Card);
        case Kind::CardBack:
        case Kind::Title:
            return static_cast<int32_t>(GenericInventory);
        case Kind::Deck:
            // A deck's key is its bare name, so the prefix is put in front here:
            // preset_tin_and_brass is hashed as deck_preset_tin_and_brass. Packs, collections and
            // acts have their full key already.
            return MurmurHash3::Hash("deck_" + content.Key);
        default:
            return MurmurHash3::Hash(content.Key);
    }
}

JsonValue DescribeContent(const ShopOffer::Content& content) {
    using Kind = ShopOffer::Content::Kind;
    using enum ContentEntryModifier;
    JsonValue entry = JsonValue().Set("Count", content.Count).Set("ContentType", TypeOf(content));
    // Both share one content type, so the category and the item key have to tell them apart.
    if (content.What == Kind::CardBack || content.What == Kind::Title) {
        const std::string category = content.What == Kind::Title ? "title" : "cardback";
        entry.Set("GenericInventoryCategory", category)
            .Set("GenericInventoryItemKey", Possessions::ItemKey(category, content.Key));
    } else if (content.What == Kind::PremiumCard) {
        entry.Set("CardTypeHash", MurmurHash3::Hash(content.Key))
            .Set("ContentTypeModifier", static_cast<int32_t>(Premium));
    } else if (content.What != Kind::Deck && content.Key.find("legendary") != std::string::npos) {
        // Goes by the key, as in cardpack_legendary_core. Decks are left out, since the word in a
        // deck's name would say nothing about its rarity.
        entry.Set("ContentTypeModifier", static_cast<int32_t>(Legendary));
    }
    return entry;
}

JsonValue DescribeContents(const ShopOffer& offer, const Possessions& owned) {
    JsonValue contents{JsonValue::List()};
    // Goes through ContentsFor, so a title or card back that is owned already shows up as the gold
    // the player gets for it.
    for (const ShopOffer::Content& content : offer.ContentsFor(owned))
        contents.Append(DescribeContent(content));
    return contents;
}

// Takes texts, picture and time from the finished catalog item, so secondsRemaining must be set on
// that item before.
JsonValue DescribeSale(const ShopOffer& offer, const Possessions& owned, const Sale& sale, const JsonValue& item) {
    // Only for display; the price is the offer's own and is not worked out from this.
    constexpr int Discount = 60;
    return JsonValue()
        .Set("itemKey", offer.Key)
        .Set("imageKey", offer.Key)
        .Set("imageUrl", item["imageUrl"])
        .Set("title", item["summaryTitle"])
        .Set("description", item["summaryDescription"])
        .Set("isSeen", sale.isSeen)
        .Set("showPopupOnSeen", true)
        .Set("discountPercentDisplay", Discount)
        .Set("goldPriced", offer.PriceGold)
        .Set("secondsRemaining", item["secondsRemaining"])
        .Set("catalogContents", DescribeContents(offer, owned));
}

// --- The catalog ---

IChannelCatalogItemState StateOf(const ShopOffer& offer, const Possessions& owned) {
    using enum IChannelCatalogItemState;
    // Comes before the lock, so an owned offer shows as owned even if the one that unlocks it is
    // missing.
    if (offer.IsOwned(owned))
        return Owned;
    // The key has to name an offer in the list, because the result of FindOffer is used without a
    // check. An item of the category "collection" with that key unlocks as well.
    const bool isUnlocked = offer.UnlockedBy.empty() || FindOffer(offer.UnlockedBy)->IsOwned(owned) ||
                            owned.HasItem("collection", offer.UnlockedBy);
    return isUnlocked ? Normal : Locked;
}

// The address only tells the code, which Spain and Mexico share.
std::string LanguageOf(const Account& account, const Action& action) {
    const std::string code = action.Request.Parameter("lang");
    // With "es" in the address, an account set to "es_MX" keeps "es_MX", while one set to "de_DE"
    // gets plain "es".
    return account.language.starts_with(code + "_") ? account.language : code;
}

JsonValue DescribeOffer(const ShopOffer& offer, const Possessions& owned, const std::string& language,
                        const Action& action) {
    std::string title = Text(offer.Title, language);
    std::string description = Text(offer.Description, language);
    // Without details of its own the offer repeats its description here, and the line about what
    // is inside follows on a new line in either case.
    std::string details = offer.Details.TextKey.empty() ? description : Text(offer.Details, language);
    if (!offer.Inside.TextKey.empty())
        details += "<br>" + Text(offer.Inside, language);
    std::string address = LocalBackend::AddressFor(action.Request);
    JsonValue tags{JsonValue::List()};
    for (const std::string& tag : offer.Tags)
        tags.Append(tag);
    return JsonValue()
        .Set("itemKey", offer.Key)
        .Set("itemState", static_cast<int32_t>(StateOf(offer, owned)))
        .Set("imageUrl", address + std::string(ShopPictures::Single) + offer.Key)
        .Set("frontPageImageUrl", address + std::string(ShopPictures::Bundles))
        .Set("priceGold", offer.PriceGold)
        .Set("summaryTitle", title)
        .Set("summaryDescription", description)
        .Set("detailsTitle", offer.DetailsTitle.TextKey.empty() ? title : Text(offer.DetailsTitle, language))
        .Set("detailsDescription", details)
        .Set("frontPageText", title)
        .Set("index", static_cast<int64_t>(&offer - ShopOffers().data()))
        .Set("tags", tags);
}

// Each week has one of the featured offers.
constexpr int64_t Week = 7 * 86400;

bool IsOnSale(const ShopOffer& offer) {
    if (!offer.HasTag("Featured"))
        return true;
    auto isFeatured = [](const ShopOffer& other) { return other.HasTag("Featured"); };
    const int64_t count = std::ranges::count_if(ShopOffers(), isFeatured);
    // How many featured offers stand before this one, which is its turn. With three of them, week
    // 2900 since 1970 gives 2900 % 3 = 2, so the third is on sale. The count cannot be zero here,
    // as this offer is one of them.
    const int64_t turn = std::count_if(ShopOffers().data(), &offer, isFeatured);
    return DateTime::UtcNow().ToUnixSeconds() / Week % count == turn;
}

void EndWithTheWeek(JsonValue& item) {
    // Weeks are counted from the start of 1970, as in IsOnSale, so the time runs out just when the
    // next offer takes over. With 604,000 seconds of the week gone, 800 are left.
    const int64_t now = DateTime::UtcNow().ToUnixSeconds(), left = Week - now % Week;
    item.Set("endTimeUnixUTC", now + left).Set("secondsRemaining", left);
}

JsonValue FetchCatalog(LocalBackend& backend, const Action& action) {
    const int64_t secondsOfSale = PersonalSale::SecondsLeft(backend, action.Ouid);
    const Possessions owned(backend, action.Ouid);
    const std::string language = LanguageOf(backend.AccountOf(action.Ouid), action);
    JsonValue catalog = JsonValue().Set("platform", "none").Set("currencyCode", "EUR");
    for (const ShopOffer& offer : ShopOffers()) {
        if (!IsOnSale(offer))
            continue;
        JsonValue item = DescribeOffer(offer, owned, language, action);
        if (offer.HasTag("TargetedSale")) {
            // Bought or run out: the offer is then missing from the items too, not just from its
            // own place.
            if (secondsOfSale <= 0)
                continue;
            item.Set("endTimeUnixUTC", DateTime::UtcNow().ToUnixSeconds() + secondsOfSale)
                .Set("secondsRemaining", secondsOfSale);
            // Needs the time set just above. The offer also goes on to the list of items below.
            catalog.Set("activeTargetedSale", DescribeSale(offer, owned, backend.AccountOf(action.Ouid).sale, item));
        }
        if (offer.HasTag("Featured"))
            EndWithTheWeek(item);
        catalog.Member("items").Append(item);
    }
    return JsonValue().Set("catalog", catalog);
}

// --- Buying ---

JsonValue PurchaseWithGold(LocalBackend& backend, const Action& action) {
    // Nobody can pay for more, and the price of more could overflow.
    constexpr int64_t MostAtOnce = 100'000;
    const ShopOffer* offer = FindOffer(action.Body["offerId"].AsText());
    const int64_t count = action.Body["count"].AsInt();
    Possessions owned(backend, action.Ouid);
    // The null check has to come first. Only offers tagged MultiPurchase may be bought several at
    // a time.
    if (!offer || count < 1 || count > (offer->HasTag("MultiPurchase") ? MostAtOnce : 1))
        return LocalBackend::Failure(ResultCode::BadParameters);
    const bool isSale = offer->HasTag("TargetedSale");
    // Normal means neither owned nor locked.
    const bool canBeBought = StateOf(*offer, owned) == IChannelCatalogItemState::Normal && IsOnSale(*offer) &&
                             (!isSale || PersonalSale::SecondsLeft(backend, action.Ouid) > 0);
    // Spending comes last, so that no gold is taken for something that may not be bought.
    if (!canBeBought || !owned.Spend(Currency::gold, count * offer->PriceGold))
        return LocalBackend::Failure(ResultCode::ShopFailedPurchase);
    // The personal offer has packs and money in it and so never counts as owned; this mark is what
    // keeps it from being bought twice.
    if (isSale)
        backend.ChangeAccount(action.Ouid).sale.isBought = true;
    offer->Deliver(backend, action.Ouid, count);
    const JsonValue purchase = JsonValue().Set("transactionId", Random::Guid());
    backend.Push(action.Ouid, "purchasecompleted", purchase.Write());
    return purchase;
}

const BackendPart shop([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Shop, "fetchCatalog", &FetchCatalog);
    backend.ForPlayers(EndpointType::Shop, "purchaseWithGold", &PurchaseWithGold);
    backend.ForPlayers(EndpointType::Shop, "setTargetedSaleSeen", [&backend](const Action& action) {
        backend.ChangeAccount(action.Ouid).sale.isSeen = true;
        return JsonValue();
    });
});

}  // namespace

}  // namespace LocalServer
