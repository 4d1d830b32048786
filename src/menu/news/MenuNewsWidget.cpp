/*
 * Shows the news on a paper that slides in whenever the widget is enabled. Enabling also starts a
 * routine that fetches the page of the current language, unless its entries are already shown.
 * NewsPage::Read turns the page into one optional entry for each slot, and Fill writes those into
 * the items. `_lastShownShownLanguage` ties the steps together: it is cleared when loading starts
 * and set only after something was shown, so a failed load is tried again the next time.
 */
#include "menu/news/MenuNewsWidget.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/SceneObject.h"
#include "engine/device/Browser.h"
#include "engine/motion/Tween.h"
#include "engine/net/HttpRequest.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/LocalizedLanguage.h"
#include "ui/WebPages.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(MenuNewsWidget::SecondaryNewsItem, Root, TitleText, MonthText, DayText, Button);
DESCRIBE(MenuNewsWidget::PrimaryNewsItem, Image, DescriptionText);
DESCRIBE(MenuNewsWidget, _paper, _loadingUi, _unavailableUi, _cat, _primaryNewsItem, _secondaryNewsItems);

namespace {

constexpr std::string_view _unsupportedLanguages[] = {"tr", "zh"};
// 4 << 20 is 4194304 bytes, or 4 MiB.
constexpr int64_t MostBytes = 4 << 20;

constexpr const char* MonthKeys[] = {"months.January",   "months.February", "months.March",    "months.April",
                                     "months.May",       "months.June",     "months.July",     "months.August",
                                     "months.September", "months.October",  "months.November", "months.December"};

bool HasOwnPage() {
    // For the languages in the list the English page is loaded instead.
    return std::ranges::count(_unsupportedLanguages, LocalizationManager::CurrentLanguageCode()) == 0;
}

// The Polish page writes its dates as the Russian one does.
std::string CultureOfDates() {
    // The culture has to fit the page that is loaded, not the player's language: with "tr" the
    // English page comes, so its dates are read as en_US.
    LocalizedLanguage language = HasOwnPage() ? LocalizationManager::CurrentLanguage() : LocalizedLanguage::en_US;
    return LocalizationManager::GetCultureName(language == LocalizedLanguage::pl_PL ? LocalizedLanguage::ru_RU
                                                                                    : language);
}

void ShowPlain(Label& label, const std::string& text) {
    label.SetPlain(true);
    label.SetText(text);
}

}  // namespace

void MenuNewsWidget::Enabled() {
    constexpr float Seconds = 0.35f, Below = -900, Tilt = 5;
    // The paper rises from 900 below its place while its tilt goes from 5 to 0. Both take the same
    // time, so they end together.
    Tween::AnchoredPosition(*_paper, {}, {.From = Vector2(0, Below), .Seconds = Seconds, .Curve = Curve::EaseOut});
    Tween::Value(*this, 0, [this](float tilt) { _paper->SetLocalEulerAngles({0, 0, tilt}); },
                 {.From = Tilt, .Seconds = Seconds, .Curve = Curve::EaseOut});
    std::string language = HasOwnPage() ? LocalizationManager::CurrentLanguageCode() : "en";
    if (language != _lastShownShownLanguage)
        StartRoutine(LoadNews(language));
}

Routine MenuNewsWidget::LoadNews(std::string language) {
    // Cleared before the wait. If the widget is disabled meanwhile, the routine stops halfway, and
    // the empty language makes the next Enabled load again.
    _lastShownShownLanguage.clear();
    _loadingUi->SetActive(true);
    ShowAsEmpty(false);
    _primaryNewsItem.Root->SetActive(false);
    // ShowPage only turns items on, so an entry of the former language would stay visible if it
    // were not hidden here.
    for (const SecondaryNewsItem& item : _secondaryNewsItems)
        item.Root->SetActive(false);

    // Without an address no request is sent, and the routine ends with the notice that there is no
    // news.
    if (const std::string site = WebPages::Get().News; !site.empty()) {
        const std::string address = site + "/" + language + "/news";
        auto request = HttpRequest::Send(
            {.Url = address, .Headers = {{"Content-Type", "text/html; charset=UTF-8"}}, .MostBytes = MostBytes});
        co_await request;
        // Status 0 is logged with the request's error, other failures with their status.
        if (request->Status() == 0)
            Log::Info(Format("MenuNewsWidget LoadNews() Exception for {0}: {1}", address, request->Error()));
        else if (!request->IsSuccess())
            Log::Info(Format("MenuNewsWidget LoadNews() Failure {0}: {1}", request->Status(), address));
        else if (ShowPage(request->Body()))
            _lastShownShownLanguage = language;
    }
    _loadingUi->SetActive(false);
    // Each outcome passes here. The language is still empty unless ShowPage had something to show.
    ShowAsEmpty(_lastShownShownLanguage.empty());
}

void MenuNewsWidget::ShowAsEmpty(bool isEmpty) {
    _unavailableUi->SetActive(isEmpty);
    _cat->SetActive(!isEmpty);
}

bool MenuNewsWidget::ShowPage(const std::string& html) {
    // One slot more than there are secondary items: slot 0 is the primary one, and slot 1 goes to
    // `_secondaryNewsItems[0]`. So there is always an `entries[0]`.
    const auto entries = NewsPage::Read(html, CultureOfDates(), _secondaryNewsItems.size() + 1);
    if (entries[0]) {
        Fill(_primaryNewsItem, *entries[0]);
        ShowPlain(*_primaryNewsItem.DescriptionText, entries[0]->Description);
    }
    for (size_t slot = 1; slot < entries.size(); slot++) {
        if (entries[slot])
            Fill(_secondaryNewsItems[slot - 1], *entries[slot]);
    }
    return std::ranges::any_of(entries, [](const auto& entry) { return entry.has_value(); });
}

// Serves the primary item too, since that derives from the secondary one. The description is left
// to ShowPage.
void MenuNewsWidget::Fill(const SecondaryNewsItem& item, const NewsPage::Entry& entry) {
    ShowPlain(*item.TitleText, entry.Title);
    // Months count from 1 and the keys from 0: month 3 takes `MonthKeys[2]`, "months.March".
    item.MonthText->SetText(Localized(MonthKeys[entry.Month - 1]));
    item.DayText->SetText(std::to_string(entry.Day));
    // Items are filled again for another language. Without this, one click would open the old link
    // as well as the new one.
    item.Button->OnClick.RemoveAll(this);
    // The link is put together now and kept by value, because the entry is gone by the time of a
    // click.
    item.Button->OnClick.Add(this, [link = WebPages::Get().News + entry.Path] {
        if (SettingsManager::Instance()->DemoMode())
            return;
        AudioPlaybackManager::PlayFxSfxAudio("ui_button_1", 0);
        Browser::Open(link);
    });
    item.Root->SetActive(true);
}
