#include "store/sales/SaleTimerWidget.h"

#include "base/Format.h"
#include "engine/ui/Label.h"

DESCRIBE(SaleTimerWidget) {
    FIELD(_timerText);
}

void SaleTimerWidget::SetData(std::function<int32_t()> secondsRemainingDelegate) {
    const int32_t minutes = secondsRemainingDelegate() / 60;
    _timerText->SetText(Format("{0}:{1:00}", minutes / 60, minutes % 60));
}
