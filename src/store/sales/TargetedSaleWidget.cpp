#include "store/sales/TargetedSaleWidget.h"
#include "store/sales/SaleTimerWidget.h"

DESCRIBE(TargetedSaleWidget) {
    FIELD(_saleTimerWidget);
}

void TargetedSaleWidget::SetData(const Ptr<TargetedSale>& targetedSale) {
    _saleTimerWidget->SetData([targetedSale] { return targetedSale->CurrentSecondsRemaining(); });
}
