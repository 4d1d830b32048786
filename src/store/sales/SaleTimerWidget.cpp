#include "store/sales/SaleTimerWidget.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "store/sales/OfferTime.h"

DESCRIBE(SaleTimerWidget, _saleBanner, _saleTimer);

void SaleTimerWidget::SetData(GetSecondsRemainingDelegate secondsRemainingDelegate) {
    _secondsRemainingDelegate = std::move(secondsRemainingDelegate);
    // The count before it may be over.
    if (IsActiveAndEnabled())
        Restart();
}

void SaleTimerWidget::Restart() {
    StopAllRoutines();
    StartRoutine(RunTimer());
}

Routine SaleTimerWidget::RunTimer() {
    _saleTimer->SetColour({1, 1, 1, 1});
    co_await WaitUntil([this] { return _secondsRemainingDelegate != nullptr; });
    while (_secondsRemainingDelegate && _secondsRemainingDelegate() >= 0) {
        OfferTime::Show(*_saleTimer, std::max(0.f, _secondsRemainingDelegate()));
        co_await WaitSeconds(1);
    }
    // The last time that was shown is an old one where it ran out unseen.
    OfferTime::Show(*_saleTimer, 0);
    Tween::Shake(_saleBanner->Transform(), {5, 5, 0}, 1);
    co_await WaitSeconds(1);
    OnTimerExpired();
}
