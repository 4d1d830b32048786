#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "base/Enum.h"
#include "services/core/LocalizedLanguage.h"

// All settings, one a line: its name, its key in the preference store, when it is written, and the field with its
// default. The place in this list is the setting's number; only add at the end. A KEY has no field.
#define PLAYER_SETTINGS(KEY, SETTING)                                                                             \
    KEY(SettingsVersion, "SettingsVersion")                                                                       \
    SETTING(ResolutionX, "Screenmanager Resolution Width", OfWindow, int32_t, ResolutionX, 0)                     \
    SETTING(ResolutionY, "Screenmanager Resolution Height", OfWindow, int32_t, ResolutionY, 0)                    \
    SETTING(Quality, "Quality", Together, VideoQuality, Quality, VideoQuality::Auto)                              \
    SETTING(IsFullScreen, "Screenmanager Is Fullscreen mode", OfWindow, bool, IsFullScreen, true)                 \
    SETTING(MasterVolume, "MasterVolume", Together, float, MasterVolume, 0.5f)                                    \
    SETTING(IsMasterVolumeMuted, "IsMasterVolumeMuted", Together, bool, IsMasterVolumeMuted, false)               \
    SETTING(MusicVolume, "MusicVolume", Together, float, MusicVolume, 0.5f)                                       \
    SETTING(IsMusicMuted, "IsMusicMuted", Together, bool, IsMusicMuted, false)                                    \
    SETTING(IsPlaySoundInBackground, "IsPlaySoundInBackground", Together, bool, IsPlaySoundInBackground, false)   \
    SETTING(AllowSpectate, "AllowSpectate", Together, bool, AllowSpectate, true)                                  \
    SETTING(CurrentLanguage, "CurrentLanguage", Together, LocalizedLanguage, CurrentLanguage,                     \
            LocalizedLanguage::en_US)                                                                             \
    SETTING(UseTouchInput, "UseTouchInput", Together, bool, UseTouchInput, true)                                  \
    SETTING(DemoMode, "DemoMode", Together, bool, DemoMode, false)                                                \
    SETTING(UseChallengeTurnTimer, "UseChallengeTurnTimer", Together, bool, UseChallengeTurnTimer, false)         \
    SETTING(AutoMuteEmotes, "AutoMuteEmotes", Together, bool, AutoMuteEmotes, false)                              \
    SETTING(ShowSubtitles, "ShowSubtitles", Together, bool, ShowSubtitles, true)                                  \
    SETTING(PlayMode, "PlayMode", OfAccount, PlayMode, _playMode, PlayMode::Practice)                             \
    SETTING(PracticeMode, "PracticeMode", OfAccount, PracticeMode, _practiceMode, PracticeMode::Novice)           \
    SETTING(VersusMode, "VersusMode", OfAccount, VersusMode, _versusMode, VersusMode::Casual)                     \
    SETTING(DontShowRegistrationWarningPrompt, "DontShowRegistrationWarningPrompt", OfAccount, bool,              \
            _dontShowRegistrationWarningPrompt, false)                                                            \
    SETTING(MinimumAssetsInstalled, "MinimumAssetsInstalled", OneByOne, bool, _minimumAssetsInstalled, false)     \
    KEY(HasUnsavedDeck, "HasUnsavedDeck")                                                                         \
    SETTING(IsSwitchPrototypeTest, "IsSwitchPrototypeTest", OneByOne, bool, _isSwitchPrototypeTest, false)        \
    KEY(IsMainMenuNavPrototype, "IsMainMenuNavPrototype")                                                         \
    SETTING(QuickplayMode, "QuickplayMode", OfAccount, PlayMode, _quickplayMode, PlayMode::Versus)                \
    SETTING(QuickplayPracticeMode, "QuickplayPracticeMode", OfAccount, PracticeMode, _quickplayPracticeMode,      \
            PracticeMode::None)                                                                                   \
    SETTING(QuickplayVersusMode, "QuickplayVersusMode", OfAccount, VersusMode, _quickplayVersusMode,              \
            VersusMode::Casual)                                                                                   \
    SETTING(QuickplayArenaMode, "QuickplayArenaMode", OfAccount, ArenaMode, _quickplayArenaMode, ArenaMode::None) \
    SETTING(QuickplayCampaignId, "QuickplayCampaignId", OfAccount, int32_t, _quickplayCampaignId, 0)              \
    SETTING(QuickplayCampaignActId, "QuickplayCampaignActId", OfAccount, int32_t, _quickplayCampaignActId, 0)

// What the player chose, as it is kept between runs. Numbers of enumerations are stored and never change.
struct SettingsData {
#define NUMBER_OF(name, ...) name,
    enum class Setting : int32_t { PLAYER_SETTINGS(NUMBER_OF, NUMBER_OF) };
#undef NUMBER_OF
    // When a setting is written.
    enum class Saving {
        // With all others.
        Together,
        // With all others, unless the window HasAskedSize.
        OfWindow,
        // As soon as it changes.
        OneByOne,
        // As soon as it changes, and each account has a value of its own.
        OfAccount,
    };
    NESTED_ENUM(VideoQuality, int32_t, VeryLow, Low, Medium, High, Auto, Count);
    NESTED_ENUM(PlayMode, int32_t, None, Practice, Versus, Campaign, Challenge, Event, Arena, Count);
    NESTED_ENUM(PracticeMode, int32_t, None, Novice, Adept, Expert, Count);
    NESTED_ENUM(VersusMode, int32_t, None, Casual, Ranked, Count);
    NESTED_ENUM(ArenaMode, int32_t, None, Solo, Versus, Count);
    // How the last match ended for this client.
    NESTED_ENUM(EndGameType, int32_t, None, Win, Lose, SpectatorWin, SpecatorLose);

    static constexpr int32_t SettingsVersion = 2;
    // The keys, by Setting.
#define KEY_OF(name, key, ...) key,
    static constexpr std::string_view SettingsNames[] = {PLAYER_SETTINGS(KEY_OF, KEY_OF)};
#undef KEY_OF
    // 1 once the player has picked a language.
    static constexpr std::string_view UserHasSetLanguage = "UserHasSetLanguage";

    // Names of the engine's quality levels, by VideoQuality.
    static constexpr std::array<std::string_view, 4> PcVideoQualityNames = {"Very Low", "Low", "Medium", "High"};
    static constexpr std::array<std::string_view, 4> MobileVideoQualityNames = {"Very Low", "Low", "Mobile Medium",
                                                                                "Mobile High"};
    static constexpr std::array<std::string_view, 5> VideoQualityLocKeys = {
        "enum.brisel.enums.QualitySetting.VeryLow", "enum.brisel.enums.QualitySetting.Low",
        "enum.brisel.enums.QualitySetting.Medium", "enum.brisel.enums.QualitySetting.High",
        "enum.brisel.enums.QualitySetting.Auto"};

    // What the store lacks gets its default. Answers the version that the store was written with.
    int32_t LoadFromPrefs();
    // Only what belongs to the account.
    void LoadOfAccount();
    void WriteToPrefs() const;
    void WriteToPrefs(std::initializer_list<Setting> settings) const;

#define NO_FIELD(...)
#define FIELD_OF(name, key, saving, type, field, usual) type field = usual;
    PLAYER_SETTINGS(NO_FIELD, FIELD_OF)
#undef FIELD_OF
#undef NO_FIELD
    // Who started the client asked for a window of this size, which is no setting.
    bool HasAskedSize = false;

private:
    template <class Settings, class Visit>
    static void ForEachStored(Settings& settings, Visit visit);
};

// Names the settings that know their own key; see UserSetting. The numbers are not those of SettingsData::Setting.
ENUM(Setting, int32_t, SettingsVersion, ResolutionX, ResolutionY, Quality, IsFullScreen, MasterVolume,
     IsMasterVolumeMuted, MusicVolume, IsMusicMuted, IsPlaySoundInBackground, AllowSpectate, CurrentLanguage,
     UseTouchInput, DemoMode, UseChallengeTurnTimer, AutoMuteEmotes, ShowSubtitles, DoubleTapConfirm, PlayMode,
     PracticeMode, VersusMode, DontShowRegistrationWarningPrompt, MinimumAssetsInstalled, HasUnsavedDeck,
     IsSwitchPrototypeTest, IsMainMenuNavPrototype);
