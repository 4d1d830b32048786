/*
 * Lets the lower layers reach settings and popups through the function pointers of HigherFloors,
 * which are filled while static objects are set up. The managers are looked up at each call,
 * because they may not exist yet when the pointers are set.
 */
#include "base/Format.h"
#include "services/core/HigherFloors.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

// No value means that there are no settings to ask, which callers must tell apart from a language.
std::optional<LocalizedLanguage> CurrentLanguage() {
    auto settings = SettingsManager::Instance();
    return settings ? std::optional(settings->GetCurrentLanguage()) : std::nullopt;
}

void SetMinimumAssetsInstalled(bool areInstalled) {
    if (auto settings = SettingsManager::Instance())
        settings->SetMinimumAssetsInstalled(areInstalled);
}

// Without a window manager the message is dropped, not kept for later.
void ShowMessage(const std::string& titleKey, const std::string& textKey) {
    if (auto windows = WinManager::Instance())
        windows->Popup()->Show({.TitleText = LocalizationManager::GetText(titleKey),
                                .BodyText = FormatLocalized(LocalizationManager::GetText(textKey), ""),
                                .ConfirmBtnText = LocalizationManager::GetText("common.dialog.okay")});
}

const bool answers = [] {
    HigherFloors::GetCurrentLanguage = &CurrentLanguage;
    HigherFloors::SetMinimumAssetsInstalled = &SetMinimumAssetsInstalled;
    HigherFloors::ShowMessage = &ShowMessage;
    return true;
}();

}  // namespace
