#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/shop/ShopCatalog.h"

class SaleTimerWidget;

// The banner of the personal offer.
// STAND-IN
class TargetedSaleWidget : public Component {
    DESCRIBED(TargetedSaleWidget, Component)

public:
    Event<> OnTimerExpired;
    Event<> OnTargetedSaleWinShow;
    Event<> OnTargetedSaleWinHide;

    void SetData(const Ptr<TargetedSale>& targetedSale);

private:
    Ref<SaleTimerWidget> _saleTimerWidget;
};
