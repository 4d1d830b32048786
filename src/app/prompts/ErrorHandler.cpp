/*
 * Turns the result code of a failed call into a popup. `OnError` drops Ok, hands an outdated build
 * to `ShowUpgradeClientWin`, and for the rest finds a text through `ErrorLocMappings` and puts the
 * caller's callback on the confirm button. Where a delay is given, `CountDown` then runs beside
 * the open popup and holds that button back until the seconds are over.
 */
#include "app/prompts/ErrorHandler.h"

#include "app/prompts/ErrorLocMappings.h"
#include "base/Format.h"
#include "base/Log.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(ErrorHandler) {}

// The dialog is switched off while another one covers it, and the seconds go on.
static Routine CountDown(Ref<UIPopupWindow> popup, int32_t seconds) {
    const std::string retry = Localized("options.buttons.retry");
    popup->SetConfirmButtonEnabled(false);
    // The popup can go away during a wait, so it is tested before each turn and once more after
    // the loop. With 3 seconds the button reads (3), (2), (1), and then the bare text as it comes
    // alive.
    for (; seconds > 0 && popup; seconds--) {
        popup->SetConfirmButtonText(Format("{0} ({1})", retry, seconds));
        co_await WaitSeconds(1);
    }
    if (!popup)
        co_return;
    popup->SetConfirmButtonText(retry);
    popup->SetConfirmButtonEnabled(true);
}

void ErrorHandler::OnError(ResultCode errorCode, const std::string&, int32_t retryDelaySeconds, bool showRetryButton,
                           std::function<void()> completedCallback) {
    if (errorCode == ResultCode::Ok)
        return;
    // Neither this return nor the one above runs `completedCallback`.
    if (errorCode == ResultCode::InvalidBuildComponent)
        return ShowUpgradeClientWin();

    // Without a text of its own, a code is told by its name.
    const std::string key = ErrorLocMappings::GetLocKey(errorCode);
    const std::string message = key.empty() ? ToString(errorCode) : Localized(key, errorCode);
    auto windows = WinManager::Instance();
    Ref<UIPopupWindow> popup = windows->Popup();
    popup->Show({.TitleText = Localized("error.generic.title"),
                 .TopBodyText = message,
                 .ImageType = UIPopupWindow::GenericImageType::NoImage,
                 .ConfirmBtnText = Localized(showRetryButton ? "options.buttons.retry" : "common.dialog.ok"),
                 .ConfirmCallback = std::move(completedCallback)});
    // The number goes along because the texts don't tell codes apart: many codes share one key.
    popup->SetSecretText(std::to_string(static_cast<int32_t>(errorCode)));
    // Only what can be tried again has a delay.
    if (retryDelaySeconds > 0)
        windows->StartRoutine(CountDown(popup, retryDelaySeconds));
    Log::Warning(Format("Error Handler ({0}): {1}", errorCode, message));
}

// An outdated client cannot go on, so the window stays.
void ErrorHandler::ShowUpgradeClientWin() {
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    popup->Show({.TitleText = Localized("options.info.tooltip"),
                 .BodyText = Localized("login.connectionError.upgradeClient"),
                 .ImageType = UIPopupWindow::GenericImageType::DownloadRequired,
                 .ConfirmBtnText = Localized("common.dialog.ok"),
                 .AwaitsStillHands = true,
                 .AwaitsLonger = true,
                 .ConfirmCallback = [] {
                     // On mobile the game runs on behind the store page. Elsewhere the button
                     // quits it.
                     if (PlatformUtils::IsMobilePlatform())
                         PlatformUtils::OpenMobileStorePage();
                     else
                         SettingsManager::Instance()->QuitApplication();
                 }});
    // With hiding off, a player who comes back from the store still finds the popup and can press
    // again.
    popup->SetHideOnButtonPress(false);
}
