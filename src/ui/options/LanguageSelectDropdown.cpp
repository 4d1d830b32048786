#include "ui/options/LanguageSelectDropdown.h"

#include <algorithm>

#include "assets/AssetBundleManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "engine/Bound.h"
#include "engine/ui/Dropdown.h"
#include "ui/PlatformUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(LanguageSelectDropdown) {
    FIELD(_langaugeDropdown);
}

namespace {

// By PlayerFacingLocalizedLangauge.
const std::vector<std::string> _languageNames = {
    "English", "Deutsch", "Español", "Español Mexicano", "Français", "Italiano", "Polski", "Português", "Русский язык",
};

int NumDownloading() {
    return AssetBundleManager::HasDownloadingStarted() ? AssetBundleManager::NumDownloading() : 0;
}

}  // namespace

void LanguageSelectDropdown::Created() {
    _langaugeDropdown->ClearOptions();
    _langaugeDropdown->AddOptions(_languageNames);
    _langaugeDropdown->SetValueSilently(static_cast<int>(LocalizationManager::CurrentLanguage()));
    _langaugeDropdown->RefreshShownValue();
    _langaugeDropdown->OnValueChanged.Add(this, &LanguageSelectDropdown::HandleLanguageOnValueChanged);
}

void LanguageSelectDropdown::Enabled() {
    _lastLoadedLanguage = LocalizationManager::CurrentLanguage();
    _lastDropdownValue = _langaugeDropdown->Value();
}

// --- Questions ---

void LanguageSelectDropdown::HandleLanguageOnValueChanged(int value) {
    AudioPlaybackManager::PlayGenericEvent("MouseClickBtn");
    if (PlatformUtils::PlatformDownloadsBundles())
        Ask("languageChange.confirm.message", true, [this, value] { AskAboutUnsavedDeck(value); });
    else
        AskAboutUnsavedDeck(value);
}

void LanguageSelectDropdown::AskAboutUnsavedDeck(int value) {
    if (!SettingsManager::Instance()->HasUnsavedDeck()) {
        BeginUpdate(value);
        return;
    }
    Ask("languageChange.deckUnsavedConfirm.message", false, [this, value] {
        SettingsManager::Instance()->SetHasUnsavedDeck(false);
        BeginUpdate(value);
    });
}

void LanguageSelectDropdown::Ask(const char* messageKey, bool isDownload, std::function<void()> confirm) {
    using ImageType = UIPopupWindow::GenericImageType;
    WinManager::Instance()->Popup()->Show(
        {.TitleText = Localized("currency.overflowConfirm.title"),
         .BodyText = Localized(messageKey),
         .ImageType = isDownload ? ImageType::DownloadRequired : ImageType::NoImage,
         .ConfirmBtnText = Localized("common.dialog.yes"),
         .CancelBtnText = Localized("common.dialog.no"),
         .ConfirmCallback = Bound(this, std::move(confirm)),
         .CancelCallback = Bound(this, [this] { _langaugeDropdown->SetValueSilently(_lastDropdownValue); })});
}

// --- The change ---

void LanguageSelectDropdown::BeginUpdate(int value) {
    _lastDropdownValue = value;
    StartRoutine(UpdateLanguage(static_cast<LocalizedLanguage>(value)));
}

Routine LanguageSelectDropdown::UpdateLanguage(LocalizedLanguage newLanguage) {
    LoadingScreenRequest loadingScreen("LanguageChange");
    SettingsManager::Instance()->SetCurrentLanguage(newLanguage);
    int downloads = NumDownloading();
    while (LocalizationManager::IsLoading() || NumDownloading() > 0) {
        if (std::string error = AssetBundleManager::PopError(); !error.empty()) {
            ReportDownloadError(error);
            RestoreLastLanguage();
            co_return;
        }
        loadingScreen.SetProgress(std::max(0, downloads - NumDownloading()), downloads);
        co_await NextFrame();
    }
    _lastLoadedLanguage = LocalizationManager::CurrentLanguage();
}

void LanguageSelectDropdown::ReportDownloadError(const std::string& error) const {
    bool isConnectionFault = error.find("unknown HTTP error") != std::string::npos;
    const char* key = isConnectionFault ? "error.generic.checkInternet" : "assetBundles.downloadError";
    WinManager::Instance()->Popup()->Show({.TitleText = Localized("error.generic.title"),
                                           .BodyText = FormatLocalized(Localized(key), error),
                                           .ConfirmBtnText = Localized("common.dialog.ok"),
                                           .ShowCloseBtn = true});
}

void LanguageSelectDropdown::RestoreLastLanguage() {
    LocalizationManager::SetLanguage(_lastLoadedLanguage, false);
    SettingsManager::Instance()->RestoreCurrentLanguage(_lastLoadedLanguage);
    _lastDropdownValue = static_cast<int>(_lastLoadedLanguage);
    _langaugeDropdown->SetValueSilently(_lastDropdownValue);
}
