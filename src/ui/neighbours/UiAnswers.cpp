/*
 * Answers the questions that services and downloads ask of the interface, by passing them on to
 * the localization, settings and window managers. InstallUiAnswers puts both classes in place, and
 * from then on calls through ClientTexts and DownloadFrontEnd arrive here. The managers are looked
 * up at each call, so they may appear later than the installation.
 */
#include "ui/neighbours/UiAnswers.h"

#include "assets/DownloadFrontEnd.h"
#include "services/core/neighbours/ClientTexts.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

class LocalizedTexts : public ClientTexts {
    LanguageCode GetCurrentLanguageForServices() override {
        return LocalizationManager::GetCurrentLanguageForServices();
    }
    bool IsLoginTextDataLoadAttemptCompleted() override {
        return LocalizationManager::IsLoginTextDataLoadAttemptCompleted();
    }
    std::string GetText(const std::string& key) override { return Localized(key); }
    bool TryGetText(const std::string& key, std::string& text) override {
        return LocalizationManager::TryGetText(key, text);
    }
};

class SettingsAndDialogs : public DownloadFrontEnd {
    // No value means that there are no settings yet, which differs from any real language.
    std::optional<LocalizedLanguage> GetCurrentLanguage() override {
        auto settings = SettingsManager::Instance();
        return settings ? std::optional(settings->GetCurrentLanguage()) : std::nullopt;
    }
    // Without a settings manager the news is dropped, not kept for later.
    void SetMinimumAssetsInstalled(bool areInstalled) override {
        if (auto settings = SettingsManager::Instance())
            settings->SetMinimumAssetsInstalled(areInstalled);
    }
    void ShowMessage(const std::string& titleKey, const std::string& textKey) override {
        // Without a window manager no message appears. The empty value takes the place of a "{0}"
        // in the body text.
        if (auto windows = WinManager::Instance())
            windows->Popup()->Show({.TitleText = Localized(titleKey),
                                    .BodyText = Localized(textKey, ""),
                                    .ImageType = UIPopupWindow::GenericImageType::NoImage,
                                    .ConfirmBtnText = Localized("common.dialog.okay")});
    }
};

}  // namespace

void InstallUiAnswers() {
    ClientTexts::Install<LocalizedTexts>();
    DownloadFrontEnd::Install<SettingsAndDialogs>();
}
