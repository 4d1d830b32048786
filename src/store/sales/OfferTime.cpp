#include "store/sales/OfferTime.h"

#include "engine/ui/Label.h"
#include "ui/windows/WindowUtils.h"

bool OfferTime::IsRunning(const CatalogItem& item) {
    return item.HasExpirationTime() && item.GetRemainingSeconds() > 0;
}

Routine OfferTime::CountDown(Ref<Label> timer, Ptr<CatalogItem> item) {
    while (item->GetRemainingSeconds() > 0) {
        Show(*timer, static_cast<float>(item->GetRemainingSeconds()));
        co_await WaitSeconds(1);
    }
}

void OfferTime::Show(Label& timer, float seconds) {
    constexpr float Urgent = 60;
    timer.SetText(WindowUtils::GetQuorrinString(TimeSpan::FromSeconds(seconds)));
    timer.SetColour(seconds < Urgent ? Colour{1, 0, 0, 1} : Colour{1, 1, 1, 1});
}
