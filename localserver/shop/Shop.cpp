#include <algorithm>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/MurmurHash3.h"
#include "base/Random.h"
#include "localserver/Texts.h"
#include "localserver/shop/ShopOffers.h"

namespace LocalServer {

// Everything is paid with gold. Each new player gets one personal offer, for a day.

namespace {

constexpr std::string_view Pictures = "/Shop/pictures/";

std::string Text(const ShopOffer::Label& label, const std::string& language) {
    return FormatLocalized(Texts::Get(language, label.TextKey), label.Number);
}

const ShopOffer* Find(std::string_view key) {
    auto offer = std::ranges::find(ShopOffers(), key, &ShopOffer::Key);
    return offer == ShopOffers().end() ? nullptr : &*offer;
}

// --- The personal offer ---

int64_t SecondsOfSale(const LocalBackend& backend, const std::string& ouid) {
    const JsonValue& sale = backend.State("accounts")[ouid]["sale"];
    return sale["isBought"].AsBool() ? 0 : sale["end"].AsInt() - DateTime::UtcNow().ToUnixSeconds();
}

JsonValue& ChangeSale(LocalBackend& backend, const std::string& ouid) {
    return backend.ChangeState("accounts").Member(ouid).Member("sale");
}

void BeginSale(LocalBackend& backend, const std::string& ouid) {
    constexpr int64_t SecondsPerDay = 86400;
    if (!backend.State("accounts")[ouid].Has("sale"))
        ChangeSale(backend, ouid).Set("end", DateTime::UtcNow().ToUnixSeconds() + SecondsPerDay);
}

JsonValue DescribeContents(const ShopOffer& offer) {
    // As clients number them.
    constexpr int Ticket = 0;
    JsonValue contents{JsonValue::List()};
    for (const ShopOffer::Content& content : offer.Contents) {
        bool isPack = content.What == ShopOffer::Content::Kind::Packs;
        contents.Append(JsonValue()
                            .Set("ContentType", isPack ? MurmurHash3::Hash(content.Key) : Ticket)
                            .Set("Count", content.Count));
    }
    return contents;
}

JsonValue DescribeSale(const ShopOffer& offer, const JsonValue& sale, const JsonValue& item) {
    constexpr int Discount = 60;
    return JsonValue()
        .Set("itemKey", offer.Key)
        .Set("imageKey", offer.Key)
        .Set("imageUrl", item["imageUrl"])
        .Set("title", item["summaryTitle"])
        .Set("description", item["summaryDescription"])
        .Set("isSeen", sale["isSeen"].AsBool())
        .Set("showPopupOnSeen", true)
        .Set("discountPercentDisplay", Discount)
        .Set("goldPriced", offer.PriceGold)
        .Set("secondsRemaining", item["secondsRemaining"])
        .Set("catalogContents", DescribeContents(offer));
}

// --- The catalog ---

JsonValue DescribeOffer(const ShopOffer& offer, const Possessions& owned, const Action& action) {
    constexpr int Owned = 2;
    constexpr int Normal = 3;
    std::string language = action.Request.Parameter("lang");
    std::string title = Text(offer.Title, language);
    std::string description = Text(offer.Description, language);
    std::string picture = LocalBackend::AddressFor(action.Request) + std::string(Pictures) + offer.Key;
    JsonValue tags{JsonValue::List()};
    for (const std::string& tag : offer.Tags)
        tags.Append(tag);
    return JsonValue()
        .Set("itemKey", offer.Key)
        .Set("itemState", offer.IsOwned(owned) ? Owned : Normal)
        .Set("imageUrl", picture)
        .Set("frontPageImageUrl", picture)
        .Set("priceGold", offer.PriceGold)
        .Set("summaryTitle", title)
        .Set("summaryDescription", description)
        .Set("detailsTitle", title)
        .Set("detailsDescription", description)
        .Set("frontPageText", title)
        .Set("index", static_cast<int64_t>(&offer - ShopOffers().data()))
        .Set("tags", tags);
}

// It comes back with the next week.
void EndWithTheWeek(JsonValue& item) {
    constexpr int64_t Week = 7 * 86400;
    const int64_t now = DateTime::UtcNow().ToUnixSeconds(), left = Week - now % Week;
    item.Set("endTimeUnixUTC", now + left).Set("secondsRemaining", left);
}

JsonValue FetchCatalog(LocalBackend& backend, const Action& action) {
    BeginSale(backend, action.Ouid);
    const int64_t secondsOfSale = SecondsOfSale(backend, action.Ouid);
    const Possessions owned(backend, action.Ouid);
    JsonValue catalog = JsonValue().Set("platform", "none").Set("currencyCode", "EUR");
    for (const ShopOffer& offer : ShopOffers()) {
        JsonValue item = DescribeOffer(offer, owned, action);
        if (offer.HasTag("TargetedSale")) {
            if (secondsOfSale <= 0)
                continue;
            const JsonValue& sale = backend.State("accounts")[action.Ouid]["sale"];
            item.Set("endTimeUnixUTC", sale["end"]).Set("secondsRemaining", secondsOfSale);
            catalog.Set("activeTargetedSale", DescribeSale(offer, sale, item));
        }
        if (offer.HasTag("Featured"))
            EndWithTheWeek(item);
        catalog.Member("items").Append(item);
    }
    return JsonValue().Set("catalog", catalog);
}

// --- Buying ---

JsonValue PurchaseWithGold(LocalBackend& backend, const Action& action) {
    constexpr int64_t MostAtOnce = 100;
    const ShopOffer* offer = Find(action.Body["offerId"].AsText());
    const int64_t count = action.Body["count"].AsInt();
    Possessions owned(backend, action.Ouid);
    if (!offer || count < 1 || count > (offer->HasTag("MultiPurchase") ? MostAtOnce : 1))
        return LocalBackend::Failure(ResultCode::BadParameters);
    const bool isSale = offer->HasTag("TargetedSale");
    if (offer->IsOwned(owned) || (isSale && SecondsOfSale(backend, action.Ouid) <= 0) ||
        !owned.Spend("gold", count * offer->PriceGold))
        return LocalBackend::Failure(ResultCode::ShopFailedPurchase);
    if (isSale)
        ChangeSale(backend, action.Ouid).Set("isBought", true);
    offer->Deliver(backend, action.Ouid, count);
    return JsonValue().Set("transactionId", Random::Guid());
}

ServerReply ServePicture(const ServerRequest& request) {
    const ShopOffer* offer = Find(std::string_view(request.Path).substr(Pictures.size()));
    if (!offer)
        return {.Status = 404};
    return {.ContentType = offer->Picture.ends_with(".png") ? "image/png" : "image/jpeg",
            .File = Files::Join(Files::ContentFolder(), offer->Picture)};
}

const BackendPart shop([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Shop, "fetchCatalog",
                       [&backend](const Action& action) { return FetchCatalog(backend, action); });
    backend.ForPlayers(EndpointType::Shop, "purchaseWithGold",
                       [&backend](const Action& action) { return PurchaseWithGold(backend, action); });
    backend.ForPlayers(EndpointType::Shop, "setTargetedSaleSeen", [&backend](const Action& action) {
        ChangeSale(backend, action.Ouid).Set("isSeen", true);
        return JsonValue(JsonValue::Object());
    });
    backend.Handlers().Add("GET", std::string(Pictures) + "*", &ServePicture);
});

}  // namespace

}  // namespace LocalServer
