#include "store/sales/SaleTimerWidget.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "ui/windows/WindowUtils.h"

DESCRIBE(SaleTimerWidget, _saleBanner, _saleTimer);

static void ShowTime(Label& timer, float seconds) {
    constexpr float Urgent = 60;
    timer.SetText(WindowUtils::GetQuorrinString(TimeSpan::FromSeconds(seconds)));
    timer.SetColour(seconds < Urgent ? Colour{1, 0, 0, 1} : Colour{1, 1, 1, 1});
}

void SaleTimerWidget::SetData(GetSecondsRemainingDelegate secondsRemainingDelegate) {
    _secondsRemainingDelegate = std::move(secondsRemainingDelegate);
}

Routine SaleTimerWidget::RunTimer() {
    co_await WaitUntil([this] { return _secondsRemainingDelegate != nullptr; });
    while (_secondsRemainingDelegate && _secondsRemainingDelegate() >= 0) {
        ShowTime(*_saleTimer, std::max(0.f, _secondsRemainingDelegate()));
        co_await WaitSeconds(1);
    }
    Tween::Shake(_saleBanner->Transform(), {5, 5, 0}, 1);
    co_await WaitSeconds(1);
    OnTimerExpired();
}

bool OfferTime::IsRunning(const CatalogItem& item) {
    return item.HasExpirationTime() && item.GetRemainingSeconds() > 0;
}

Routine OfferTime::CountDown(Ref<Label> timer, Ptr<CatalogItem> item) {
    while (item->GetRemainingSeconds() > 0) {
        ShowTime(*timer, static_cast<float>(item->GetRemainingSeconds()));
        co_await WaitSeconds(1);
    }
}
