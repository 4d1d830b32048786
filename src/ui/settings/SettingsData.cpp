/*
 * Moves the settings between the struct and the preference store. PLAYER_SETTINGS is expanded into
 * one visit for each setting with a field, and the overloads of Read and Write choose the stored
 * form by the field's type. Loading sets defaults first and lets the store override them. One
 * writer stores what is saved together, the other just the settings it is given.
 */
#include "ui/settings/SettingsData.h"

#include <algorithm>

#include "base/Preferences.h"
#include "engine/draw/Screen.h"
#include "services/core/AccountWide.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

std::string_view KeyOf(SettingsData::Setting setting) {
    return SettingsData::SettingsNames[static_cast<size_t>(setting)];
}

// The value on entry is also the fallback for a missing key, so a caller must put the default
// there first.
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

std::string KeyOf(SettingsData::Setting setting, SettingsData::Saving saving) {
    return saving == SettingsData::Saving::OfAccount ? AccountNotes::KeyOf(KeyOf(setting))
                                                     : std::string(KeyOf(setting));
}

// A generic lambda, because an overloaded function can't be passed as a visitor by itself.
constexpr auto ReadStored = [](SettingsData::Setting setting, SettingsData::Saving saving, auto& value) {
    Read(KeyOf(setting, saving), value);
};

}  // namespace

// Settings is deduced as const when writing and as mutable when loading, so one walk serves both.
template <class Settings, class Visit>
void SettingsData::ForEachStored(Settings& settings, Visit visit) {
#define NO_FIELD(...)
#define VISIT(name, key, saving, type, field, usual) visit(Setting::name, Saving::saving, settings.field);
    PLAYER_SETTINGS(NO_FIELD, VISIT)
#undef VISIT
#undef NO_FIELD
}

// The default has to come before the read. Else a key that the new account lacks would keep the
// value of the account before it.
void SettingsData::LoadOfAccount(){
#define NO_FIELD(...)
#define LOAD(name, key, saving, type, field, usual)       \
    if constexpr (Saving::saving == Saving::OfAccount) {  \
        field = usual;                                    \
        ReadStored(Setting::name, Saving::saving, field); \
    }
    PLAYER_SETTINGS(NO_FIELD, LOAD)
#undef LOAD
#undef NO_FIELD
}

int32_t SettingsData::LoadFromPrefs() {
    *this = SettingsData();
    // Size and language depend on the device, so they replace the fixed defaults before the store
    // is read.
    const Screen::Resolution own = Screen::Own();
    ResolutionX = own.Width;
    ResolutionY = own.Height;
    CurrentLanguage = LocalizationManager::GetSystemDefaultLanguage();
    ForEachStored(*this, ReadStored);

    int32_t version = Preferences::GetInt(KeyOf(Setting::SettingsVersion), SettingsVersion);
    auto quality = static_cast<int32_t>(Quality);
    // The first version knew one level less at the lower end.
    if (version <= 1 && Preferences::Has(KeyOf(Setting::Quality)))
        quality++;
    // A 1 stored by version 1 becomes 2, Medium. A 4 becomes 5 and is cut back to Auto.
    Quality = static_cast<VideoQuality>(std::clamp(quality, 0, static_cast<int32_t>(VideoQuality::Auto)));
    return version;
}

void SettingsData::WriteToPrefs() const {
    // The version goes along with the quality, so that the next load doesn't raise the quality
    // once more.
    Preferences::SetInt(KeyOf(Setting::SettingsVersion), SettingsVersion);
    ForEachStored(*this, [this](Setting setting, Saving saving, auto value) {
        if (saving == Saving::Together || (saving == Saving::OfWindow && !HasAskedSize))
            Write(KeyOf(setting), value);
    });
}

void SettingsData::WriteToPrefs(std::initializer_list<Setting> settings) const {
    ForEachStored(*this, [&](Setting setting, Saving saving, auto value) {
        // Settings with a value for each account are written under that account's key.
        if (std::ranges::find(settings, setting) != settings.end())
            Write(KeyOf(setting, saving), value);
    });
}
