/*
 * Rotates the offer on the large tile of the store and animates each change. Rotate lets
 * FeaturedRotation pick an offer and Show put it on the tile, then waits for _secondsForEach. Show
 * sets the texts at once, but leaves wares and keeper to ChangeWares and the countdown of a sale
 * to RunSaleTimer, after stopping the previous run of each. Enabled does not reset _rotation, so
 * it keeps its place in the catalog between visits.
 */
#include "store/shop/StoreWinFeaturedItem.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Lists.h"
#include "engine/Answer.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "store/sales/OfferTime.h"
#include "store/shop/OfferWares.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/StoreImageUtils.h"
#include "store/shop/StoreWin.h"
#include "ui/controls/TooltipTrigger.h"

// The index of the next offer of that kind after the last one, around the whole catalog; -1 when there is none.
static int FindNext(std::span<const Ptr<CatalogItem>> items, int last, bool isSpecial) {
    const int count = static_cast<int>(items.size());
    for (int step = 1; step <= count; step++) {
        // A last of -1 begins at index 0. The final step comes back to last itself, so a sole
        // offer can follow itself: with 3 items and last 2, the steps look at 0, 1 and 2.
        const int index = (last + step) % count;
        const CatalogItem& item = *items[index];
        if (item.itemState == IChannelCatalogItemState::Normal && item.HasTag("Featured") == isSpecial &&
            (isSpecial || item.HasTag("Pack") || item.HasTag("EventTicket")))
            return index;
    }
    return -1;
}

void FeaturedRotation::PickCurrentItem(std::span<const Ptr<CatalogItem>> items) {
    if (items.empty())
        return;
    const int current = _currentItem ? Lists::IndexOf(items, _currentItem->itemKey, &CatalogItem::itemKey) : -1;
    // The turn is plain when the current offer is the last special one; at first both are -1. With
    // a featured offer at 0 and packs at 1 and 2, the picks are 1, 0, 2, 0. The exchange is the
    // left operand, so that it clears the flag in either case.
    const bool wantsSpecial = std::exchange(_hasMissedPlainItem, false) || current != _lastSpecialItemIndex;
    int& lastOfKind = wantsSpecial ? _lastSpecialItemIndex : _lastNonSpecialItemIndex;
    if (const int next = FindNext(items, lastOfKind, wantsSpecial); next >= 0) {
        lastOfKind = next;
        return Take(items[next]);
    }
    // When there are no featured offers, the plain ones take every turn.
    if (const int plain = FindNext(items, lastOfKind, false); plain >= 0) {
        _lastSpecialItemIndex = _lastNonSpecialItemIndex = plain;
        return Take(items[plain]);
    }
    _hasMissedPlainItem = !wantsSpecial;
}

void FeaturedRotation::Take(const Ptr<CatalogItem>& item) {
    // Comes before the assignment, since the previous offer can't be reached from here afterwards.
    if (_currentItem)
        _currentItem->KeepTextureResident = false;
    _currentItem = item;
}

DESCRIBE(StoreWinFeaturedItem, _wares, _stand, _keeper, _title, _desc, _secondsForEach, _saleBanner, _saleTimer);

void StoreWinFeaturedItem::Created() {
    // Measured once, before ChangeWares moves either of them; a later reading could catch them
    // halfway.
    _standAtRest = _stand->AnchoredPosition().y;
    _keeperAtRest = _keeper->AnchoredPosition().y;
}

void StoreWinFeaturedItem::Enabled() {
    _hasGreeted = false;
    // On the first visit this skips the turn of the plain offers, so that a featured one is seen first.
    _rotation.PickCurrentItem(ShopAccess::Items());
    StartRoutine(Rotate());
}

Routine StoreWinFeaturedItem::Rotate() {
    while (true) {
        _rotation.PickCurrentItem(ShopAccess::Items());
        if (CurrentItem()) {
            Show(CurrentItem());
            co_await WaitSeconds(_secondsForEach);
        } else {
            // Without this wait the loop would never give control back while there is no offer.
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
    // The picture loads while the old wares go down, so that the two waits overlap.
    const RoutineHandle loading =
        StartRoutine(StoreImageUtils::LoadStoreImageRoutine(StoreImageUtils::SourceOf(*item), picture));
    const Vector2 below(0, _standAtRest - WareHeight), hidden(0, _keeperAtRest - KeeperHeight);
    // The last wares go at once, because the new title would stand under them until the picture is there.
    if (_wares->Object().IsActive()) {
        Tween::AnchoredPosition(*_stand, below, {.Seconds = Down, .Curve = Curve::EaseIn});
        Tween::AnchoredPosition(*_keeper, hidden, {.Seconds = Down, .Curve = Curve::EaseIn});
        co_await WaitSeconds(Down);
    }
    co_await loading;
    _wares->Show(*item, picture.Value());
    // Names its start, because the stand has not gone down if the wares were inactive, and would
    // then have no way to travel.
    Tween::AnchoredPosition(*_stand, {0, _standAtRest}, {.From = below, .Seconds = Up, .Curve = Curve::EaseOutBack});
    if (!std::exchange(_hasGreeted, true))
        AudioPlaybackManager::PlayFxSfxAudio("shop_purr", 0);
    Tween::AnchoredPosition(*_keeper, {0, _keeperAtRest}, {.Seconds = Up, .Curve = Curve::EaseOutBack});
}

Routine StoreWinFeaturedItem::RunSaleTimer(Ptr<CatalogItem> item) {
    co_await OfferTime::CountDown(_saleTimer, item);
    // Reached only when the countdown ends while this offer is still shown, because Show stops the
    // routine at the next change.
    ShopAccess::Service()->Refresh();
}
