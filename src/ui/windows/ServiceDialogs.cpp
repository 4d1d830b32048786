/*
 * Puts the UI scene's dialogs into the service handlers on registration, takes them out again on
 * destruction, and itself shows the popups for failed calls and lost connections. Disconnects,
 * whether reported by a service or by a push message, end in DisconnectHandler, which opens one
 * dialog per instance and notes the reason in a class-wide slot. FirstFrame reads that slot, so a
 * later instance repeats the dialog until ForgetDisconnect empties it.
 */
#include "ui/windows/ServiceDialogs.h"

#include <utility>

#include "services/core/LostAnswers.h"
#include "services/core/ServicesManager.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(ServiceDialogs) {}

static constexpr const char* LoggedInElsewhere = "logged_in_elsewhere";

ClassWide<std::optional<DisconnectReason>> ServiceDialogs::_unansweredDisconnect;

void ServiceDialogs::OnRegistration() {
    // The whole set is kept, so that Destroyed can put everything back at once, whichever handlers
    // the dialogs have replaced.
    _handlersBefore = *ServicesManager::Handlers;
    ServiceHandlers handlers = _handlersBefore;
    handlers.ServiceUnavailable = &ServiceUnavailableHandler;
    handlers.Disconnect = &DisconnectHandler;
    // The dialogs come after the two functions above, so one that sets the same handler wins.
    for (const auto& dialog : Object().GetComponentsInChildren<ServiceDialog>(Inactive::Include))
        dialog->AddTo(handlers);
    ServicesManager::SetHandlers(std::move(handlers));
    // The id is also the mark of a registered instance: Destroyed does nothing while it is still
    // InvalidID.
    _loginElsewhereHandler = PubSub::AddPushHandler(LoggedInElsewhere, &HandleLoginElsewhere);
}

void ServiceDialogs::FirstFrame() {
    // The reason outlives the scene, while _hasShownDisconnect starts as false in each instance.
    // If a disconnect has arrived before the first frame, its dialog is already up and is not
    // repeated.
    if (*_unansweredDisconnect && !_hasShownDisconnect)
        DisconnectHandler(ServiceEnum::General, **_unansweredDisconnect, 0);
}

void ServiceDialogs::Destroyed() {
    // A second object of this class is destroyed without having been registered.
    if (_loginElsewhereHandler == PubSub::InvalidID)
        return;
    PubSub::RemoveHandler(LoggedInElsewhere, _loginElsewhereHandler);
    ServicesManager::SetHandlers(_handlersBefore);
}

void ServiceDialogs::DestroyFirstTimeLoginWin() {
    for (const auto& dialog : Object().GetComponentsInChildren<ServiceDialog>(Inactive::Include))
        dialog->DestroyFirstTimeSignOnWin();
}

void ServiceDialogs::ServiceUnavailableHandler(ServiceEnum) {
    // A backend that has refused something can be reached.
    const char* key = LostAnswers::WasLast() ? "error.generic.checkInternet" : "social.errors.actionFailed";
    WinManager::Instance()->Popup()->Show(
        {.BodyText = Localized(key, ""), .ConfirmBtnText = Localized("common.dialog.okay")});
}

enum class WayOut { Restart, RestartOrExit };

// The player cannot go on without a restart.
static void ShowDisconnected(const std::string& body, WayOut wayOut) {
    // The popup hides a button without a text, so for WayOut::Restart, and on mobile platforms, no
    // exit is offered beside the restart.
    UIPopupWindow::Message message{.BodyText = body,
                                   .ConfirmBtnText = Localized("disconnectAlert.reconnect"),
                                   .AwaitsStillHands = true,
                                   .AwaitsLonger = true,
                                   .ConfirmCallback = &ServicesManager::RebootApplication};
    if (wayOut == WayOut::RestartOrExit && !PlatformUtils::IsMobilePlatform()) {
        message.CancelBtnText = Localized("options.buttons.exit");
        message.CancelCallback = [] { SettingsManager::Instance()->QuitApplication(); };
    }
    WinManager::Instance()->Popup()->Show(message);
}

void ServiceDialogs::DisconnectHandler(ServiceEnum, DisconnectReason reason, float) {
    // Several services may lose the line at once, and there is no way on but the first dialog's.
    if (std::exchange(Instance()->_hasShownDisconnect, true))
        return;
    *_unansweredDisconnect = reason;
    switch (reason) {
        case DisconnectReason::IdleDisconnect:
            return ShowIdlePopup();
        case DisconnectReason::LoggedInElsewhere:
            return ShowLoginElsewherePopup();
        default:
            ShowDisconnected(Localized("error.generic.checkInternet", ""), WayOut::Restart);
    }
}

// Takes the same way as a disconnect reported by a service, so if both arrive, only the first
// opens a dialog.
void ServiceDialogs::HandleLoginElsewhere(const std::string&, const std::string&) {
    DisconnectHandler(ServiceEnum::General, DisconnectReason::LoggedInElsewhere, 0);
}

void ServiceDialogs::ShowIdlePopup() {
    ShowDisconnected(Localized("inactivity.message"), WayOut::RestartOrExit);
}

void ServiceDialogs::ShowLoginElsewherePopup() {
    ShowDisconnected(Localized("kqz.core.pellamServer.disconnectAlert.DuplicateLogin"), WayOut::RestartOrExit);
}
