/*
 * Turns clicks on the tiles of the store into requests for the purchase picker, and keeps the
 * amounts in the header up to date. The section tiles go through OpenSection, the highlights tile
 * through HandleHighlightsClick, which derives the section from the offer on show. Both end in
 * Open, which refuses a request with nothing left to buy. Enabled makes the same check ahead of a
 * click to mark stories and special offers, and undoes the growth of the tiles that OpenSection
 * starts.
 */
#include "store/shop/StoreWin.h"

#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/shop/Packages.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/StoreWinFeaturedItem.h"
#include "ui/controls/UiSelectableUtils.h"

DESCRIBE(StoreWin, _highlightsBtn, _packsBtn, _storyBtn, _specialOffersBtn, _eventTicketsBtn, _storeWinFeaturedItem,
         _storyOwnedOverlay, _storyOwnedBanner, _storyOwnedFx, _specialOffersOwnedOverlay, _specialOffersOwnedBanner,
         _specialOffersOwnedFx);

// False when the player owns all that it would show.
static bool Open(const StoreOpenRequest& request) {
    if (!StoreOpenRequest::IsValidOpenRequest(request))
        return false;
    PurchaseController::Instance()->OpenPurchasePicker(request);
    return true;
}

static void TellThatAllIsOwned(SceneObject& banner, SceneObject& fx) {
    // The effect plays whenever it becomes active.
    fx.SetActive(false);
    // After an earlier click the effect may still be active, and without the step before this one
    // it would not become active anew.
    fx.SetActive(true);
    Tween::Shake(banner.Transform(), {14, 3, 0}, 0.6f);
}

void StoreWin::Created() {
    _highlightsBtn->OnClick.Add(this, &StoreWin::HandleHighlightsClick);
    _packsBtn->OnClick.Add(this, [this] { OpenSection(ShopCategory::Packs, *_packsBtn); });
    _storyBtn->OnClick.Add(this, [this] { OpenSection(ShopCategory::Stories, *_storyBtn); });
    _specialOffersBtn->OnClick.Add(this, [this] { OpenSection(ShopCategory::SpecialOffers, *_specialOffersBtn); });
    _eventTicketsBtn->OnClick.Add(this, [this] { OpenSection(ShopCategory::Tickets, *_eventTicketsBtn); });
    LinkButtons();
}

void StoreWin::LinkButtons() {
    using UiSelectableUtils::SetSelectableNavigation;
    // The highlights tile leads to packs and story only. Special offers and event tickets are
    // reached through those two, but lead straight back to the highlights.
    SetSelectableNavigation(*_packsBtn, nullptr, _specialOffersBtn, nullptr, _highlightsBtn);
    SetSelectableNavigation(*_specialOffersBtn, _packsBtn, nullptr, nullptr, _highlightsBtn);
    SetSelectableNavigation(*_highlightsBtn, nullptr, nullptr, _packsBtn, _storyBtn);
    SetSelectableNavigation(*_storyBtn, nullptr, _eventTicketsBtn, _highlightsBtn, nullptr);
    SetSelectableNavigation(*_eventTicketsBtn, _storyBtn, nullptr, _highlightsBtn, nullptr);
}

void StoreWin::Enabled() {
    for (const Ref<Button>& section : {_packsBtn, _storyBtn, _specialOffersBtn, _eventTicketsBtn}) {
        // A tween that still runs would go on changing the scale after the reset, so it is stopped
        // first.
        Tween::StopAll(section->Transform());
        section->Transform().SetLocalScale({1, 1, 1});
    }
    auto mark = [](ShopCategory category, SceneObject& overlay, SceneObject& banner, SceneObject& fx) {
        // True as well when there is no shop service, since no unowned items are found then.
        const bool isAllOwned = !StoreOpenRequest::IsValidOpenRequest(StoreOpenRequest::OfCategory(category));
        overlay.SetActive(isAllOwned);
        banner.SetActive(isAllOwned);
        fx.SetActive(false);
    };
    mark(ShopCategory::Stories, *_storyOwnedOverlay, *_storyOwnedBanner, *_storyOwnedFx);
    mark(ShopCategory::SpecialOffers, *_specialOffersOwnedOverlay, *_specialOffersOwnedBanner, *_specialOffersOwnedFx);
}

// Packs and tickets have no banner, so a click on them does nothing when Open refuses.
void StoreWin::OpenSection(ShopCategory category, const Button& opened) {
    constexpr Vector3 Near{1.2f, 1.2f, 1};
    // The tile grows towards the player. It has its usual size again when the window comes back.
    if (Open(StoreOpenRequest::OfCategory(category)))
        Tween::Scale(opened.Transform(), Near, {.Seconds = 0.35f, .Curve = Curve::EaseIn});
    else if (category == ShopCategory::Stories)
        TellThatAllIsOwned(*_storyOwnedBanner, *_storyOwnedFx);
    else if (category == ShopCategory::SpecialOffers)
        TellThatAllIsOwned(*_specialOffersOwnedBanner, *_specialOffersOwnedFx);
}

void StoreWin::HandleHighlightsClick() {
    const Ptr<CatalogItem>& item = _storeWinFeaturedItem->CurrentItem();
    if (!item)
        return Log::Error("StoreWin.HandleHightlightsClick() storeWinFeaturedItem.CurrentItem is null");
    const ShopCategory category = GetShopCategoryFromItem(*item);
    if (category == ShopCategory::None)
        return Log::Error(
            Format("StoreWin.HandleHightlightsClick() failed to determine StoreOpenRequest with "
                   "featuredItem.itemKey:{0}, itemCategory:{1}",
                   item->itemKey, category));
    // Starts from the request for the whole section, so the tabs are the same as after a click on
    // its tile, and then names the item whose purchase view opens.
    StoreOpenRequest request = StoreOpenRequest::OfCategory(category);
    request.SelectedItemKey = item->itemKey;
    // Overrides OfCategory, which asks for arrows with tickets; the other sections keep the true
    // they already have.
    request.ShowArrows = category != ShopCategory::Tickets;
    Open(request);
}

ShopCategory StoreWin::GetShopCategoryFromItem(const CatalogItem& item) {
    // The first match wins, so the order of the table counts: an item tagged both Special and Pack
    // belongs to the special offers. With none of these tags the result is None, and the
    // highlights tile logs an error instead of opening.
    constexpr std::pair<const char*, ShopCategory> CategoriesOfTags[] = {{"Special", ShopCategory::SpecialOffers},
                                                                         {"Pack", ShopCategory::Packs},
                                                                         {"Story", ShopCategory::Stories},
                                                                         {"Puzzle", ShopCategory::Stories},
                                                                         {"EventTicket", ShopCategory::Tickets}};
    for (const auto& [tag, category] : CategoriesOfTags) {
        if (item.HasTag(tag))
            return category;
    }
    return ShopCategory::None;
}

DESCRIBE(StoreHeader, _goldLbl, _packsLbl, _ticketsLbl);

void StoreHeader::EachFrame() {
    auto services = ServicesManager::Instance();
    if (!services || !services->Profile->IsReady())
        return;
    const ProfileStruct& profile = services->Profile->ProfileDescription();
    const std::array amounts{profile.gold, services->Packages->TotalPackagesRemaining(), profile.tickets};
    // Stores the new amounts and compares the old ones in one step, so the labels are written only
    // after a change. When gold goes from 100 to 150, all three are set anew.
    if (std::exchange(_shown, amounts) == amounts)
        return;
    _goldLbl->SetText(std::to_string(amounts[0]));
    _packsLbl->SetText(std::to_string(amounts[1]));
    _ticketsLbl->SetText(std::to_string(amounts[2]));
}
