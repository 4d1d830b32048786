/*
 * Shows one personal offer, from its opening to its removal. Create fills the window before the
 * opening animation plays, because Enabled draws the texts and the list only when an offer is
 * already set. A confirmed purchase goes to PurchaseController, and its events either close the
 * window or refresh the offer. Escape, the close buttons, the timer and a successful purchase all
 * end in Leave, which tells the opener and destroys the window after the animation.
 */
#include "store/sales/TargetedSaleWin.h"

#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "store/sales/SaleTimerWidget.h"
#include "store/sales/TargetedSaleEntry.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/picker/PurchasePickerElement.h"
#include "ui/controls/StillHands.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(TargetedSaleWin, _trunk, _closeBtns, _saleTimerWidget, _purchasePickerElement, _titleLbl, _descLbl,
         _scrollRect, _youSaveLbl, _detailList, _pricePanel, _hoverTransform, _targetedSaleEntryTemplate);

// Leave destroys the window by the same name under which Create preloads it, so both must use this
// constant.
static constexpr const char* SaleWindowName = "TargetedSaleWin";
static const AnimatorNeeds needs("store/Trunk", {}, {"Shut"});

WinManager::WindowAnswer TargetedSaleWin::Create(const Ptr<TargetedSale>& targetedSale,
                                                 std::function<void()> onComplete) {
    // The offer and the callback are captured by value, since this may run after Create has
    // returned.
    return WinManager::Instance()->PreloadWin(SaleWindowName, [=](SceneObject& object) {
        // The banner was pressed twice, and the window is open already.
        if (object.IsActiveSelf())
            return;
        auto window = object.GetComponent<TargetedSaleWin>();
        window->SetData(targetedSale);
        window->OnComplete = onComplete;
        WinManager::Instance()->MoveToFront(object);
        AnimationUtils::PlayStandardInAnimation(object);
    });
}

void TargetedSaleWin::AwaitLook() {
    SceneObject& offer = _purchasePickerElement->Object();
    // Inactive children are included because the window may not have been switched on yet.
    offer.GetComponentInChildren<StillHands>(Inactive::Include)->SetAwaitsLonger(true);
}

void TargetedSaleWin::Created() {
    for (const Ref<Button>& button : _closeBtns)
        button->OnClick.Add(this, &TargetedSaleWin::HandleOnCloseBtn);
    _saleTimerWidget->OnTimerExpired.Add(this, &TargetedSaleWin::HandleOnCloseBtn);
    _purchasePickerElement->OnPurchaseConfirm.Add(PurchaseController::Instance().Get(),
                                                  &PurchaseController::HandleOnPurchaseConfirmed);
    PurchaseController::Instance()->OnPurchaseSuccess.Add(this,
                                                          [this] { Leave(&AnimationUtils::PlayFadeOutAnimation); });
    // The window stays, and its offer follows the purse again.
    PurchaseController::Instance()->OnPurchaseRefused.Add(this, [this] { _purchasePickerElement->SetForceUpdate(); });
}

void TargetedSaleWin::Enabled() {
    _lights.emplace();
    if (!_targetedSale)
        return;
    UpdateUi();
    ShopAccess::Service()->SetTargetedSaleSeen([] { Log::Info("Target Sale Seen."); });
}

void TargetedSaleWin::SetData(const Ptr<TargetedSale>& targetedSale) {
    _targetedSale = targetedSale;
    // The timer's function holds its own pointer to the offer, so it doesn't depend on what
    // _targetedSale later points to.
    _saleTimerWidget->SetData([targetedSale] { return targetedSale->CurrentSecondsRemaining(); });
    // Both error exits leave the purchase element without an item, but Create still opens the
    // window with its texts and its timer.
    if (targetedSale->itemKey.empty())
        return Log::Error("TargetedSale has no itemKey set");
    // The last one counts when the catalog has several.
    Ptr<CatalogItem> item;
    for (const Ptr<CatalogItem>& each : ShopAccess::Items()) {
        if (each->itemKey == targetedSale->itemKey)
            item = each;
    }
    if (!item)
        return Log::Error("TargetedSaleWidget has no CatalogItem to display");
    ChoosePicture(*item);
    _purchasePickerElement->SetData(item);
}

// Three cases: no picture keeps the element's default, a full web address is loaded as a plain
// image, and anything else is a key that goes along with the catalog item's own address, or with
// an empty one if it has none.
void TargetedSaleWin::ChoosePicture(const CatalogItem& item) {
    const std::string& picture = _targetedSale->imageUrl;
    if (picture.empty())
        _purchasePickerElement->SetDefaultSprite();
    else if (picture.starts_with("http"))
        _purchasePickerElement->SetRawImageOverride(picture);
    else
        _purchasePickerElement->SetImageOverride(item.frontPageImageUrl.value_or(""), picture);
}

void TargetedSaleWin::UpdateUi() {
    constexpr float FullHeight = 520, PricePanelHeight = 100;
    _titleLbl->SetText(_targetedSale->title);
    _descLbl->SetText(_targetedSale->description);

    const int32_t discount = _targetedSale->discountPercentDisplay;
    // The list gives up the height of the price panel when there is a discount. At 15 percent it
    // starts 100 above the bottom and is 420 high; at 0 the panel is hidden and the list takes all
    // 520.
    const float inset = discount >= 1 ? PricePanelHeight : 0;
    _pricePanel->SetActive(discount >= 1);
    _detailList->SetInsetAndSize(RectangleEdge::Bottom, inset, FullHeight - inset);
    _youSaveLbl->SetText(Localized("targetedSales.save_percent", static_cast<float>(discount)));
    _targetedSaleEntryTemplate->Fill(*_scrollRect, _targetedSale->catalogContents, _hoverTransform);
}

bool TargetedSaleWin::HandleEscape() {
    Leave(&AnimationUtils::PlayFadeOutAnimation);
    return true;
}

void TargetedSaleWin::HandleOnCloseBtn() {
    _trunk->SetTrigger("Shut");
    Leave(&AnimationUtils::PlayStandardOutAnimation);
}

// The trunk only shuts when its own button or its time closes it.
void TargetedSaleWin::Leave(decltype(&AnimationUtils::PlayFadeOutAnimation) play) {
    // OnComplete is emptied before it is called, so the opener hears of the closing once, even if
    // the timer runs out while a closing animation is already playing.
    auto closed = [this] {
        if (auto tell = std::exchange(OnComplete, {}))
            tell();
        WinManager::Instance()->DestroyWindow(SaleWindowName);
    };
    play(Object(), {.CompleteCallback = Bound(this, closed), .KeepsPointer = true});
}
