#include "services/core/dialogs/DefaultServiceUnavailableHandler.h"

#include "base/ClassWide.h"
#include "engine/GameTime.h"
#include "services/core/dialogs/DialogGui.h"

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
    if (GameTime::RealSinceStart() - notice->StartTime > SecondsShown)
        notice->IsActive = false;
    DialogGui* gui = DialogGui::Current;
    if (!gui || !IsActive())
        return;
    gui->BeginBox({300, 80});
    gui->Text(ToString(notice->Service) + " service not available. Try again later.");
    gui->EndBox();
}
