#pragma once

#include "engine/Component.h"
#include "services/features/shop/ShopCatalog.h"

class SaleTimerWidget;

// The banner of the personal offer, which opens its window.
class TargetedSaleWidget : public Component {
    DESCRIBED(TargetedSaleWidget, Component)

public:
    Event<> OnTimerExpired;
    // Raised before the offer's window opens, and after it has closed.
    Event<> OnTargetedSaleWinShow;
    Event<> OnTargetedSaleWinHide;

    void SetData(const Ptr<TargetedSale>& targetedSale);

private:
    void Created() override;
    void ShowFullWindow();

    Ref<Button> _showFullWindowButton;
    Ref<SaleTimerWidget> _saleTimerWidget;

    Ptr<TargetedSale> _targetedSale;
};
