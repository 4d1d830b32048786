/*
 * Offers the languages in a dropdown and carries out the choice. A pick may first raise a
 * question; after that UpdateLanguage changes the setting, waits for texts and downloads, and
 * returns to the former language on an error. A dropdown position is an index into
 * PlayerFacingLocalizedLangauge, so both must keep the same order.
 */
#include "ui/options/LanguageSelectDropdown.h"

#include <algorithm>

#include "assets/AssetBundleManager.h"
#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "engine/ui/Dropdown.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(LanguageSelectDropdown, _langaugeDropdown);

static void ShowCurrentLanguage(const Ref<Dropdown>& dropdown) {
    auto offered = LocalizationManager::PlayerFacingLocalizedLangauge();
    auto row = std::ranges::find(offered, LocalizationManager::CurrentLanguage(), &LanguageRow::Language);
    // Set silently, since this also runs after a cancel or a failure, where a change event would
    // ask the player again.
    if (dropdown)
        dropdown->SetValueSilently(static_cast<int>(row - offered.begin()));
}

// Counts as zero until downloading has started, so callers can ask at any time.
static int NumDownloading() {
    return AssetBundleManager::HasDownloadingStarted() ? AssetBundleManager::NumDownloading() : 0;
}

void LanguageSelectDropdown::Created() {
    _langaugeDropdown->ClearOptions();
    std::vector<std::string> names;
    for (const LanguageRow& row : LocalizationManager::PlayerFacingLocalizedLangauge())
        names.emplace_back(row.OwnName);
    _langaugeDropdown->AddOptions(names);
    ShowCurrentLanguage(_langaugeDropdown);
    _langaugeDropdown->RefreshShownValue();
    // Added last, so that filling the list and selecting the current language can't start a
    // change.
    _langaugeDropdown->OnValueChanged.Add(this, &LanguageSelectDropdown::HandleLanguageOnValueChanged);
}

// Escape closes the options behind a question, so neither question nor change depends on the dropdown.
static void Ask(const char* messageKey, UIPopupWindow::GenericImageType image, Ref<Dropdown> dropdown,
                std::function<void()> confirm) {
    Notices::Ask({.TitleText = Localized("currency.overflowConfirm.title"),
                  .BodyText = Localized(messageKey),
                  .ImageType = image,
                  .EscapeCancels = true,
                  .ConfirmCallback = std::move(confirm),
                  .CancelCallback = [dropdown] { ShowCurrentLanguage(dropdown); }});
}

static void ReportDownloadError(const std::string& error) {
    // The error itself goes in as a value, for texts that have a place for it.
    Notices::Insist({.TitleText = Localized("error.generic.title"),
                     .BodyText = Localized(AssetBundleManager::TextKeyOf(error), error),
                     .ShowCloseBtn = true});
}

void LanguageSelectDropdown::HandleLanguageOnValueChanged(int value) {
    AudioPlaybackManager::PlayGenericEvent("MouseClickBtn");
    // Captures copies instead of this, because the component may be gone when the player answers.
    auto goOn = [language = LocalizationManager::PlayerFacingLocalizedLangauge().at(value).Language,
                 dropdown = _langaugeDropdown] {
        // Runs on the window manager, so the change goes on when the options close.
        WinManager::Instance()->StartRoutine(UpdateLanguage(language, dropdown));
    };
    using enum UIPopupWindow::GenericImageType;
    // At most one question is asked: the one about downloads goes before the one about an unsaved
    // deck.
    if (AssetCatalog::PlatformDownloadsBundles())
        Ask("languageChange.confirm.message", DownloadRequired, _langaugeDropdown, goOn);
    else if (SettingsManager::Instance()->HasUnsavedDeck())
        Ask("languageChange.deckUnsavedConfirm.message", NoImage, _langaugeDropdown, [goOn] {
            SettingsManager::Instance()->SetHasUnsavedDeck(false);
            goOn();
        });
    else
        goOn();
}

Routine LanguageSelectDropdown::UpdateLanguage(LocalizedLanguage newLanguage, Ref<Dropdown> dropdown) {
    // Lives as long as the routine, so the loading screen ends on success and failure alike.
    LoadingScreenRequest loadingScreen("LanguageChange");
    // Must be read before the setting changes; it is the way back after an error.
    const LocalizedLanguage lastLoadedLanguage = LocalizationManager::CurrentLanguage();
    // Earlier failures are about something else.
    while (!AssetBundleManager::PopError().empty())
        continue;
    SettingsManager::Instance()->SetCurrentLanguage(newLanguage);
    int downloads = NumDownloading();
    while (LocalizationManager::IsLoading() || NumDownloading() > 0) {
        // With 10 downloads at the start and 4 left this shows 6 of 10. If more have joined and 12
        // are left, the difference of -2 becomes 0.
        loadingScreen.SetProgress(std::max(0, downloads - NumDownloading()), downloads);
        co_await NextFrame();
        // Also in the frame in which the load has ended: a failure is what ends it.
        if (std::string error = AssetBundleManager::PopError(); !error.empty()) {
            ReportDownloadError(error);
            // Not marked as the player's wish, so going back doesn't restart the client.
            LocalizationManager::SetLanguage(lastLoadedLanguage);
            SettingsManager::Instance()->RestoreCurrentLanguage(lastLoadedLanguage);
            ShowCurrentLanguage(dropdown);
            co_return;
        }
    }
}
