#pragma once

#include <functional>
#include <optional>

#include "menu/world/MenuWorld.h"
#include "services/features/shop/ShopCatalog.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/EscapableWindow.h"
#include "ui/windows/WinManager.h"

class PurchasePickerElement;
class SaleTimerWidget;
class TargetedSaleEntry;

// The personal offer, with all that is in it. It closes when its time is over.
class TargetedSaleWin : public EscapableWindow {
    DESCRIBED(TargetedSaleWin, EscapableWindow)

public:
    // `onComplete` runs when the window has closed.
    static WinManager::WindowAnswer Create(const Ptr<TargetedSale>& targetedSale,
                                           std::function<void()> onComplete = {});
    // Sells nothing at first. For an offer that opens by itself, perhaps under a hand on its way to the menu.
    void AwaitLook();

    bool HandleEscape() override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override { _lights.reset(); }
    void SetData(const Ptr<TargetedSale>& targetedSale);
    void ChoosePicture(const CatalogItem& item);
    void UpdateUi();
    void HandleOnCloseBtn();
    void Leave(decltype(&AnimationUtils::PlayFadeOutAnimation) play);

    Ref<Animator> _trunk;
    std::vector<Ref<Button>> _closeBtns;
    Ref<SaleTimerWidget> _saleTimerWidget;
    Ref<PurchasePickerElement> _purchasePickerElement;
    Ref<Label> _titleLbl;
    Ref<Label> _descLbl;
    Ref<ScrollView> _scrollRect;
    Ref<Label> _youSaveLbl;
    Ref<Rectangle> _detailList;
    Ref<SceneObject> _pricePanel;
    Ref<Rectangle> _hoverTransform;
    Ref<TargetedSaleEntry> _targetedSaleEntryTemplate;

    Ptr<TargetedSale> _targetedSale;
    std::function<void()> OnComplete;
    std::optional<MenuWorld::Lit> _lights;
};
