#include "ui/settings/SettingsData.h"

#include <algorithm>

#include "base/Preferences.h"
#include "engine/draw/Screen.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

std::string_view KeyOf(SettingsData::Setting setting) {
    return SettingsData::SettingsNames[static_cast<size_t>(setting)];
}

void Read(std::string_view key, float& value) {
    value = Preferences::GetFloat(key, value);
}
void Read(std::string_view key, bool& value) {
    value = Preferences::GetInt(key, value) != 0;
}
template <class Whole>
void Read(std::string_view key, Whole& value) {
    value = static_cast<Whole>(Preferences::GetInt(key, static_cast<int32_t>(value)));
}

void Write(std::string_view key, float value) {
    Preferences::SetFloat(key, value);
}
template <class Whole>
void Write(std::string_view key, Whole value) {
    Preferences::SetInt(key, static_cast<int32_t>(value));
}

}  // namespace

constexpr std::array<std::string_view, 31> SettingsData::SettingsNames = {
    "SettingsVersion",
    "Screenmanager Resolution Width",
    "Screenmanager Resolution Height",
    "Quality",
    "Screenmanager Is Fullscreen mode",
    "MasterVolume",
    "IsMasterVolumeMuted",
    "MusicVolume",
    "IsMusicMuted",
    "IsPlaySoundInBackground",
    "AllowSpectate",
    "CurrentLanguage",
    "UseTouchInput",
    "DemoMode",
    "UseChallengeTurnTimer",
    "AutoMuteEmotes",
    "ShowSubtitles",
    "PlayMode",
    "PracticeMode",
    "VersusMode",
    "DontShowRegistrationWarningPrompt",
    "MinimumAssetsInstalled",
    "HasUnsavedDeck",
    "IsSwitchPrototypeTest",
    "IsMainMenuNavPrototype",
    "QuickplayMode",
    "QuickplayPracticeMode",
    "QuickplayVersusMode",
    "QuickplayArenaMode",
    "QuickplayCampaignId",
    "QuickplayCampaignActId",
};

template <class Settings, class Visit>
void SettingsData::ForEachStored(Settings& settings, Visit visit) {
    visit(Setting::ResolutionX, settings.ResolutionX);
    visit(Setting::ResolutionY, settings.ResolutionY);
    visit(Setting::Quality, settings.Quality);
    visit(Setting::IsFullScreen, settings.IsFullScreen);
    visit(Setting::MasterVolume, settings.MasterVolume);
    visit(Setting::IsMasterVolumeMuted, settings.IsMasterVolumeMuted);
    visit(Setting::MusicVolume, settings.MusicVolume);
    visit(Setting::IsMusicMuted, settings.IsMusicMuted);
    visit(Setting::IsPlaySoundInBackground, settings.IsPlaySoundInBackground);
    visit(Setting::AllowSpectate, settings.AllowSpectate);
    visit(Setting::CurrentLanguage, settings.CurrentLanguage);
    visit(Setting::UseTouchInput, settings.UseTouchInput);
    visit(Setting::DemoMode, settings.DemoMode);
    visit(Setting::UseChallengeTurnTimer, settings.UseChallengeTurnTimer);
    visit(Setting::AutoMuteEmotes, settings.AutoMuteEmotes);
    visit(Setting::ShowSubtitles, settings.ShowSubtitles);
    visit(Setting::PlayMode, settings._playMode);
    visit(Setting::PracticeMode, settings._practiceMode);
    visit(Setting::VersusMode, settings._versusMode);
    visit(Setting::DontShowRegistrationWarningPrompt, settings._dontShowRegistrationWarningPrompt);
    visit(Setting::MinimumAssetsInstalled, settings._minimumAssetsInstalled);
    visit(Setting::IsSwitchPrototypeTest, settings._isSwitchPrototypeTest);
    visit(Setting::QuickplayMode, settings._quickplayMode);
    visit(Setting::QuickplayPracticeMode, settings._quickplayPracticeMode);
    visit(Setting::QuickplayVersusMode, settings._quickplayVersusMode);
    visit(Setting::QuickplayArenaMode, settings._quickplayArenaMode);
    visit(Setting::QuickplayCampaignId, settings._quickplayCampaignId);
    visit(Setting::QuickplayCampaignActId, settings._quickplayCampaignActId);
}

int32_t SettingsData::LoadFromPrefs() {
    *this = SettingsData();
    ResolutionX = Screen::Width();
    ResolutionY = Screen::Height();
    CurrentLanguage = LocalizationManager::GetSystemDefaultLanguage();
    ForEachStored(*this, [](Setting setting, auto& value) { Read(KeyOf(setting), value); });

    int32_t version = Preferences::GetInt(KeyOf(Setting::SettingsVersion), SettingsVersion);
    auto quality = static_cast<int32_t>(Quality);
    // The first version knew one level less at the lower end.
    if (version <= 1 && Preferences::Has(KeyOf(Setting::Quality)))
        quality++;
    Quality = static_cast<VideoQuality>(std::clamp(quality, 0, static_cast<int32_t>(VideoQuality::Auto)));

    _dontShowRegistrationWarningPrompt = false;
    WriteToPrefs({Setting::DontShowRegistrationWarningPrompt});
    return version;
}

void SettingsData::WriteToPrefs() const {
    Preferences::SetInt(KeyOf(Setting::SettingsVersion), SettingsVersion);
    ForEachStored(*this, [](Setting setting, auto value) {
        if (setting <= Setting::ShowSubtitles)
            Write(KeyOf(setting), value);
    });
}

void SettingsData::WriteToPrefs(std::initializer_list<Setting> settings) const {
    ForEachStored(*this, [&](Setting setting, auto value) {
        if (std::ranges::find(settings, setting) != settings.end())
            Write(KeyOf(setting), value);
    });
}
