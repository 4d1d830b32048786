/*
 * Shows a notice about one service for three seconds, with no button and no callback. A new report
 * replaces the notice and starts its time anew.
 */
#include "services/core/dialogs/DefaultServiceUnavailableHandler.h"

#include "base/ClassWide.h"
#include "engine/GameTime.h"
#include "services/core/dialogs/DialogBox.h"

DESCRIBE(DefaultServiceUnavailableHandler) {}

namespace {

struct Notice {
    bool IsActive = false;
    ServiceEnum Service = ServiceEnum::General;
    // In real seconds.
    double StartTime = 0;
};
ClassWide<Notice> notice;

}  // namespace

void DefaultServiceUnavailableHandler::ServiceUnavailableHandler(ServiceEnum service) {
    *notice = {true, service, GameTime::RealSinceStart()};
}

bool DefaultServiceUnavailableHandler::IsActive() {
    return notice->IsActive;
}

void DefaultServiceUnavailableHandler::GuiPass() {
    constexpr double SecondsShown = 3;
    // Expiry is checked before drawing, so an outdated notice isn't drawn once more. One reported
    // at 10.0 is last drawn at 13.0.
    if (GameTime::RealSinceStart() - notice->StartTime > SecondsShown)
        notice->IsActive = false;
    if (!IsActive())
        return;
    DialogBox box({300, 80});
    box.Text(ToString(notice->Service) + " service not available. Try again later.");
}
