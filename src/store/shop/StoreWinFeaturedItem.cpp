#include "store/shop/StoreWinFeaturedItem.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "engine/Answer.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "store/sales/SaleTimerWidget.h"
#include "store/shop/OfferWares.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/StoreImageUtils.h"
#include "store/shop/StoreWin.h"
#include "ui/controls/TooltipTrigger.h"

void FeaturedRotation::PickCurrentItem(std::span<const Ptr<CatalogItem>> items) {
    const int count = static_cast<int>(items.size());
    auto current = std::ranges::find_if(
        items, [this](const auto& item) { return _currentItem && item->itemKey == _currentItem->itemKey; });
    const bool wantsSpecial = (current == items.end() ? -1 : current - items.begin()) != _lastSpecialItemIndex;
    int& lastOfKind = wantsSpecial ? _lastSpecialItemIndex : _lastNonSpecialItemIndex;

    int fallback = -1;
    for (int step = 1; step <= count; step++) {
        const int index = (lastOfKind + step) % count;
        const CatalogItem& item = *items[index];
        const bool isSpecial = item.HasTag("Featured");
        if (item.itemState != IChannelCatalogItemState::Normal ||
            !(isSpecial || item.HasTag("Pack") || item.HasTag("EventTicket")))
            continue;
        if (isSpecial == wantsSpecial) {
            lastOfKind = index;
            return Take(items[index]);
        }
        if (!isSpecial && fallback < 0)
            fallback = index;
    }
    if (fallback >= 0) {
        _lastSpecialItemIndex = _lastNonSpecialItemIndex = fallback;
        Take(items[fallback]);
    }
}

void FeaturedRotation::Take(const Ptr<CatalogItem>& item) {
    if (_currentItem)
        _currentItem->KeepTextureResident = false;
    _currentItem = item;
}

DESCRIBE(StoreWinFeaturedItem, _wares, _stand, _keeper, _title, _desc, _secondsForEach, _saleBanner, _saleTimer);

void StoreWinFeaturedItem::Created() {
    _standsAt = _stand->AnchoredPosition().y;
    _keeperLooksFrom = _keeper->AnchoredPosition().y;
}

void StoreWinFeaturedItem::Enabled() {
    // One turn ahead: the plain offers lose theirs, so that a featured one is seen first.
    _rotation.PickCurrentItem(ShopAccess::Items());
    StartRoutine(Rotate());
}

Routine StoreWinFeaturedItem::Rotate() {
    while (true) {
        _rotation.PickCurrentItem(ShopAccess::Items());
        // Without an offer that has a section, a press would open nothing.
        GetComponent<Button>()->SetInteractable(CurrentItem() && StoreWin::GetShopCategoryFromItem(*CurrentItem()) !=
                                                                     ShopCategory::None);
        if (CurrentItem()) {
            Show(CurrentItem());
            co_await WaitSeconds(_secondsForEach);
        } else {
            co_await NextFrame();
        }
    }
}

void StoreWinFeaturedItem::Show(const Ptr<CatalogItem>& item) {
    _change.Stop();
    _change = StartRoutine(ChangeWares(item));
    _title->SetText(item->summaryTitle);
    _desc->SetText(item->detailsDescription);
    if (auto tooltip = GetComponent<TooltipTrigger>())
        tooltip->SetLocalizedMessages({item->summaryDescription});

    _saleCount.Stop();
    _saleBanner->SetActive(OfferTime::IsRunning(*item));
    if (_saleBanner->IsActiveSelf())
        _saleCount = StartRoutine(RunSaleTimer(item));
}

Routine StoreWinFeaturedItem::ChangeWares(Ptr<CatalogItem> item) {
    constexpr float Down = 0.2f, Up = 0.3f, WareHeight = 380, KeeperHeight = 160;
    Answer<Asset<Sprite>> picture;
    co_await StoreImageUtils::LoadStoreImageRoutine({item->frontPageImageUrl, item->itemKey}, picture);
    const Vector2 below(0, _standsAt - WareHeight), hidden(0, _keeperLooksFrom - KeeperHeight);
    if (_wares->Object().IsActive()) {
        Tween::AnchoredPosition(*_stand, below, {.Seconds = Down, .Curve = Curve::EaseIn});
        Tween::AnchoredPosition(*_keeper, hidden, {.Seconds = Down, .Curve = Curve::EaseIn});
        co_await WaitSeconds(Down);
    }
    _wares->Show(*item, picture.Value());
    Tween::AnchoredPosition(*_stand, {0, _standsAt}, {.From = below, .Seconds = Up, .Curve = Curve::EaseOutBack});
    AudioPlaybackManager::PlayFxSfxAudio("shop_purr", 0);
    Tween::AnchoredPosition(*_keeper, {0, _keeperLooksFrom}, {.Seconds = Up, .Curve = Curve::EaseOutBack});
}

Routine StoreWinFeaturedItem::RunSaleTimer(Ptr<CatalogItem> item) {
    co_await OfferTime::CountDown(_saleTimer, item);
    ShopAccess::Service()->Refresh();
}
