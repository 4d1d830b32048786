/*
 * Ties the banner's button and countdown to one offer: a press announces the window and opens it
 * for that offer, and the end of the timer is passed on as the banner's own event.
 */
#include "store/sales/TargetedSaleWidget.h"

#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "store/sales/SaleTimerWidget.h"
#include "store/sales/TargetedSaleWin.h"

DESCRIBE(TargetedSaleWidget, _showFullWindowButton, _saleTimerWidget);

void TargetedSaleWidget::Created() {
    _showFullWindowButton->OnClick.Add(this, &TargetedSaleWidget::ShowFullWindow);
    _saleTimerWidget->OnTimerExpired.Add(this, [this] { OnTimerExpired(); });
}

void TargetedSaleWidget::SetData(const Ptr<TargetedSale>& targetedSale) {
    _targetedSale = targetedSale;
    _saleTimerWidget->SetData([targetedSale] { return targetedSale->CurrentSecondsRemaining(); });
}

void TargetedSaleWidget::ShowFullWindow() {
    // The button listens from creation on, so a press may come before SetData.
    if (!_targetedSale)
        return;
    OnTargetedSaleWinShow();
    TargetedSaleWin::Create(_targetedSale, Bound(this, [this] { OnTargetedSaleWinHide(); }));
}
