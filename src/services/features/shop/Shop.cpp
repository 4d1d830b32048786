/*
 * Keeps the catalog of offers and carries out purchases. Each fetched catalog is merged into the
 * one already held, and a check every few seconds fetches it again once an offer has run out.
 * PurchaseItem lets one purchase run at a time, guarded by _inFlight, and hands it to the backend
 * for gold or else to the platform's store. A gold purchase may be reported by both the answer and
 * a push, which _isPaying, _isAnnounced and _toldTransaction match up. TellOfPurchase then
 * refreshes the packages before it notifies the listeners.
 */
#include "services/features/shop/Shop.h"

#include <algorithm>

#include "base/Format.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "engine/GameTime.h"
#include "services/core/PubSub.h"
#include "services/core/ServiceAction.h"
#include "services/core/ServicePlace.h"
#include "services/core/auth/OrvoAuthUtilities.h"

static const ServicePlaceOf<Shop> shopPlace(ServiceEnum::Shop, &ServicesManager::Shop);

namespace {

struct FetchCatalogRequest {
    DESCRIBED(FetchCatalogRequest)

    std::string fingerprint;
};

struct PurchaseWithGoldRequest {
    DESCRIBED(PurchaseWithGoldRequest)

    std::string offerId;
    int32_t count = 0;
};

struct PurchaseWithGoldResponse : HTTPUtils::BaseResult {
    DESCRIBED(PurchaseWithGoldResponse, HTTPUtils::BaseResult)

    std::string transactionId;
};

DESCRIBE(FetchCatalogRequest, fingerprint);
DESCRIBE(PurchaseWithGoldRequest, offerId, count);
DESCRIBE(PurchaseWithGoldResponse, transactionId);

}  // namespace

DESCRIBE(FetchCatalogResponse, catalog);
DESCRIBE(Shop) {}

// Any store set here has to run the callback on every outcome, also on failure: PurchaseItem frees
// _inFlight in it, and without that later purchases would be refused.
Shop::PlatformStore Shop::BuyAtPlatformStore = [](const CatalogItem& item, const std::string& platform,
                                                  const Callback& callback) {
    Log::Warning(Format("{0} cannot be bought: this device has no store \"{1}\"", item.itemKey, platform));
    callback();
};

// --- The catalog ---

void Shop::Init() {
    PubSub::AddPushHandler("purchasecompleted", this, &Shop::HandlePurchaseCompleted);
    PubSub::AddPushHandler("entitlements", this, &Shop::HandleEntitlements);
}

std::string Shop::GetUrlPath() const {
    return Format("fetchCatalog?lang={0}", ServicesManager::Instance()->CurrentLanguage());
}

// Sends the fetch as a POST with the fingerprint in its body; the language travels in the path
// from GetUrlPath.
Ptr<HttpRequest> Shop::SendHttpRequest(const std::string& path, AnswerCallback callback) {
    return Post(path, FetchCatalogRequest{OrvoAuthUtilities::GetSourceFingerprint()}, std::move(callback));
}

void Shop::OnResponse(const FetchCatalogResponse& answer, Completed completed) {
    // Set for a failed answer as well, so that the next expiry check keeps its distance from this
    // fetch.
    _lastExpiredCheckTime = GameTime::RealSinceStart();
    if (answer.resultCode == ResultCode::Ok) {
        // Merged before the notification goes out, so that listeners find the new offers.
        Merge(answer.catalog);
        _shopUpdateCounter++;
        PubSub::CreatePushNotification("shop_refresh");
    }
    completed();
}

// Offers that stay keep their records, for those who show them.
void Shop::Merge(const ShopCatalog& newer) {
    // Items not held yet are collected in added; held ones are updated in place or dropped. With A
    // and B held and B and C arriving, B is updated, A goes and C is appended.
    std::unordered_map<std::string, Ptr<CatalogItem>> byKey;
    std::vector<Ptr<CatalogItem>> added;
    for (const Ptr<CatalogItem>& item : newer.items) {
        item->receivedTesselTime = DateTime::SteadyUtcNow();
        if (!byKey.emplace(item->itemKey, item).second)
            Log::Error(
                Format("Shop.OnResponse() map already contains response.catalog.items itemKey:{0}", item->itemKey));
        // A new key that comes twice lands in added twice. The emplace further down keeps the
        // first and logs the second.
        if (!_itemLookup.contains(item->itemKey))
            added.push_back(item);
    }
    // A first catalog without items is not taken up: _channelCatalog stays null, which the other
    // methods treat as having no catalog.
    if (!_channelCatalog && added.empty())
        return;
    if (!_channelCatalog) {
        // Takes over the catalog's other fields, such as the platform. The items are emptied again
        // because all of them are in added and would otherwise appear twice.
        _channelCatalog = Make<ShopCatalog>(newer);
        _channelCatalog->items.clear();
    }

    std::vector<Ptr<CatalogItem>>& items = _channelCatalog->items;
    // The predicate does the work, too: it updates the records that stay and removes the others
    // from the lookup. This relies on its being called exactly once for each item.
    std::erase_if(items, [&](const Ptr<CatalogItem>& held) {
        auto update = byKey.find(held->itemKey);
        if (update != byKey.end())
            held->Update(*update->second);
        else
            _itemLookup.erase(held->itemKey);
        return update == byKey.end();
    });
    for (const Ptr<CatalogItem>& item : added) {
        if (_itemLookup.emplace(item->itemKey, item).second)
            items.push_back(item);
        else
            Log::Error(Format("Shop.OnResponse() _itemLookup already contains newItems itemKey:{0}", item->itemKey));
    }
    // New items were appended whatever their index, so the order has to be restored. Items with
    // the same index keep their places.
    StableSort(items, [](const auto& a, const auto& b) { return a->index < b->index; });

    // Taken over even when null, so a sale that the backend no longer sends disappears here.
    _channelCatalog->activeTargetedSale = newer.activeTargetedSale;
    if (const auto& sale = _channelCatalog->activeTargetedSale)
        sale->SetTimeCreated();
}

void Shop::EachFrame() {
    PolledService::EachFrame();
    constexpr double SecondsBetweenChecks = 5;
    if (GameTime::RealSinceStart() - _lastExpiredCheckTime < SecondsBetweenChecks)
        return;
    // Set before the check, so that the frames that follow do not start another fetch while this
    // one is under way.
    _lastExpiredCheckTime = GameTime::RealSinceStart();
    CheckForExpiredItems([] {});
}

void Shop::CheckForExpiredItems(Callback callback) {
    auto hasExpired = [](const Ptr<CatalogItem>& item) {
        // Less than one second left already counts as expired. Offers without an expiration time
        // never cause a fetch.
        return item->HasExpirationTime() && item->GetRemainingSeconds() < 1;
    };
    if (_channelCatalog && std::ranges::any_of(_channelCatalog->items, hasExpired))
        Refresh(std::move(callback));
    else
        callback();
}

// An unknown key counts as not owned.
bool Shop::OwnsShopItem(const std::string& itemKey) const {
    auto item = _itemLookup.find(itemKey);
    return item != _itemLookup.end() && item->second->itemState == IChannelCatalogItemState::Owned;
}

std::vector<Ptr<CatalogItem>> Shop::GetFilteredCatalogItems(const std::vector<std::string>& tags) const {
    std::vector<Ptr<CatalogItem>> found;
    if (!_channelCatalog)
        return found;
    // An item that matches several tags is still copied once, and an empty list of tags finds
    // nothing.
    std::ranges::copy_if(_channelCatalog->items, std::back_inserter(found), [&](const Ptr<CatalogItem>& item) {
        return !item->IsTargetedSale() &&
               std::ranges::any_of(tags, [&](const std::string& tag) { return item->HasTag(tag); });
    });
    return found;
}

void Shop::Abort() {
    PolledService::Abort();
    _channelCatalog = nullptr;
    _itemLookup.clear();
    // A purchase still under way then finds its ticket invalid and does not release a later
    // purchase's hold on _inFlight.
    _inFlight.GiveUp();
    _isPaying = _isAnnounced = false;
    _lastExpiredCheckTime = 0;
}

// --- Buying ---

void Shop::PurchaseItem(const std::string& itemKey, int32_t purchaseCount, bool useGold, Callback callback) {
    PurchaseItem(itemKey, purchaseCount, "", useGold, std::move(callback));
}

void Shop::PurchaseItem(const std::string& itemKey, const std::string& /*platformOverride*/, bool useGold,
                        Callback callback) {
    PurchaseItem(itemKey, 1, "", useGold, std::move(callback));
}

void Shop::PurchaseItem(const std::string& itemKey, int32_t purchaseCount, const std::string& platformOverride,
                        bool useGold, Callback callback) {
    // Each refusal runs the callback, so its being called does not mean that anything was bought.
    // It uses the callback by reference and must not be called after the move below.
    auto refuse = [&](const char* reason) {
        Log::Warning(reason);
        callback();
    };
    if (_inFlight.IsExpecting())
        return refuse("Calling PurchaseItem when purchase is in flight");
    if (!_channelCatalog)
        return refuse("Calling PurchaseItem but not ChannelCatalog");
    auto item = _itemLookup.find(itemKey);
    if (item == _itemLookup.end())
        return refuse("Called PurchaseItem with an invalid itemKey");
    if (purchaseCount > 1 && !useGold)
        return refuse("Purchasing multiple of non gold items is not implemented");

    // Expect() in the capture marks the purchase as in flight before anything is sent. The mark is
    // released before the callback runs, so the callback can start the next purchase. After an
    // abort the callback still runs, but _inFlight is left alone.
    auto completed = [this, callback = std::move(callback), ticket = _inFlight.Expect()] {
        if (ticket)
            _inFlight.GiveUp();
        callback();
    };
    if (useGold)
        PurchaseWithGold(*item->second, purchaseCount, completed);
    else
        BuyAtPlatformStore(*item->second, platformOverride.empty() ? _channelCatalog->platform : platformOverride,
                           completed);
}

void Shop::PurchaseWithGold(const CatalogItem& item, int32_t purchaseCount, Callback callback) {
    // Both flags are set before the call goes out, so that an announcement that overtakes the
    // answer is noted and not told at once.
    _isPaying = true;
    _isAnnounced = false;
    Post("purchaseWithGold", PurchaseWithGoldRequest{item.itemKey, purchaseCount},
         [=, this](const PurchaseWithGoldResponse& answer) {
             // Kept after the purchase is over, so that an announcement arriving later is
             // recognised by its id and dropped.
             _toldTransaction = answer.transactionId;
             HandlePurchase(answer.resultCode, callback);
         });
}

void Shop::HandlePurchase(ResultCode result, const Callback& callback) {
    _isPaying = false;
    // If the answer is lost but the announcement has come, the purchase counts as made. A lost
    // answer without an announcement is a failure, and so is any other error, announced or not.
    const bool isBought = result == ResultCode::Ok || (_isAnnounced && HTTPUtils::IsAnswerLost(result));
    if (!isBought) {
        ServiceAction::ReportFailure(*this);
        return callback();
    }
    ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
    TellOfPurchase("{}", callback);
}

// The backend announces each purchase. The player hears of purchases with gold by the answer to the call, and must not
// be told twice.
void Shop::HandlePurchaseCompleted(const std::string&, const std::string& payload) {
    PurchaseWithGoldResponse purchase;
    try {
        Json::ReadInto(purchase, payload);
    } catch (const Json::Error&) {
        // An announcement without a record is still a purchase.
    }
    // It may come late, while the next purchase is being paid.
    if (!purchase.transactionId.empty() && purchase.transactionId == _toldTransaction)
        return;
    // While a payment is open, HandlePurchase decides once the answer is there. Otherwise no
    // answer is due that could tell of this purchase, so it is told now.
    if (_isPaying)
        _isAnnounced = true;
    else
        TellOfPurchase(payload, [] {});
}

// The account was given something that nobody has bought here.
void Shop::HandleEntitlements(const std::string&, const std::string&) {
    for (ServiceEnum service : {ServiceEnum::Shop, ServiceEnum::Packages, ServiceEnum::Profile, ServiceEnum::Rewards})
        ServicesManager::Instance()->RefreshService(service);
}

void Shop::TellOfPurchase(const std::string& payload, const Callback& callback) {
    // A successful fetch of Packages goes through Rewards and Shop before it completes, so
    // listeners are notified after those, too.
    ServicesManager::Instance()->RefreshService(ServiceEnum::Packages, [=] {
        PubSub::CreatePushNotification("purchasecompleted_rewardschecked", payload);
        callback();
    });
}

// --- The personal offer ---

void Shop::SetTargetedSaleSeen(Callback callback) {
    if (!_channelCatalog || !_channelCatalog->activeTargetedSale)
        return callback();
    // Marked at once, without waiting for the backend, whose result is not looked at.
    _channelCatalog->activeTargetedSale->isSeen = true;
    Post("setTargetedSaleSeen", HTTPUtils::EmptyBody(),
         [this, callback = std::move(callback)](const HTTPUtils::BaseResult&) {
             NoteChange();
             callback();
         });
}

void Shop::AddTestTargetedSale() {
    using enum ContentEntryType;
    if (!_channelCatalog)
        return;
    auto sale = Make<TargetedSale>();
    sale->itemKey = Text::ToLower(ToString(Story_corvell_act_1));
    sale->secondsRemaining = 120;
    sale->SetTimeCreated();
    sale->catalogContents = {
        {.ContentType = EventTicket, .Count = 1},     {.ContentType = EventTicket, .Count = 5},
        {.ContentType = SoulGem, .Count = 100},       {.ContentType = Gold, .Count = 500},
        {.ContentType = CardPack_Core, .Count = 500},
    };
    // So many that the window has to scroll.
    for (ContentEntryType pack :
         {cardpack_legendary_core, cardpack_premium_legendary_core, CardPack_Varden, cardpack_legendary_varden,
          cardpack_premium_legendary_varden, CardPack_Tolmere, cardpack_legendary_tolmere,
          cardpack_premium_legendary_tolmere, CardPack_Sorvane, cardpack_legendary_sorvane,
          cardpack_premium_legendary_sorvane, CardPack_Karsith, cardpack_legendary_karsith})
        sale->catalogContents.push_back(
            {.ContentType = pack, .ContentTypeModifier = ContentEntryModifier::Legendary, .Count = 500});
    // Lasts until the next successful fetch, when Merge puts the backend's sale, or none, in its
    // place.
    _channelCatalog->activeTargetedSale = sale;
}
