#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "base/Enum.h"
#include "services/core/LocalizedLanguage.h"

// What the player chose, as it is kept between runs. Numbers of enumerations are stored and never change.
struct SettingsData {
    // Each has a key in the preference store.
    NESTED_ENUM(Setting, int32_t, SettingsVersion, ResolutionX, ResolutionY, Quality, IsFullScreen, MasterVolume,
                IsMasterVolumeMuted, MusicVolume, IsMusicMuted, IsPlaySoundInBackground, AllowSpectate, CurrentLanguage,
                UseTouchInput, DemoMode, UseChallengeTurnTimer, AutoMuteEmotes, ShowSubtitles, PlayMode, PracticeMode,
                VersusMode, DontShowRegistrationWarningPrompt, MinimumAssetsInstalled, HasUnsavedDeck,
                IsSwitchPrototypeTest, IsMainMenuNavPrototype, QuickplayMode, QuickplayPracticeMode,
                QuickplayVersusMode, QuickplayArenaMode, QuickplayCampaignId, QuickplayCampaignActId);
    NESTED_ENUM(VideoQuality, int32_t, VeryLow, Low, Medium, High, Auto, Count);
    NESTED_ENUM(PlayMode, int32_t, None, Practice, Versus, Campaign, Challenge, Event, Arena, Count);
    NESTED_ENUM(PracticeMode, int32_t, None, Novice, Adept, Expert, Count);
    NESTED_ENUM(VersusMode, int32_t, None, Casual, Ranked, Count);
    NESTED_ENUM(ArenaMode, int32_t, None, Solo, Versus, Count);
    // How the last match ended for this client.
    NESTED_ENUM(EndGameType, int32_t, None, Win, Lose, SpectatorWin, SpecatorLose);

    static constexpr int32_t SettingsVersion = 2;
    static const std::array<std::string_view, 31> SettingsNames;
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
    // Writes all that is saved together: the settings up to ShowSubtitles.
    void WriteToPrefs() const;
    // The others are written one by one as soon as they change.
    void WriteToPrefs(std::initializer_list<Setting> settings) const;

    // The screen's, unless the player chose one.
    int32_t ResolutionX = 0;
    int32_t ResolutionY = 0;
    VideoQuality Quality = VideoQuality::Auto;
    bool IsFullScreen = true;
    float MasterVolume = 0.5f;
    bool IsMasterVolumeMuted = false;
    float MusicVolume = 0.5f;
    bool IsMusicMuted = false;
    bool IsPlaySoundInBackground = false;
    bool AllowSpectate = true;
    bool UseChallengeTurnTimer = false;
    bool AutoMuteEmotes = false;
    bool ShowSubtitles = true;
    LocalizedLanguage CurrentLanguage = LocalizedLanguage::en_US;
    bool UseTouchInput = true;
    bool DemoMode = false;

    PlayMode _playMode = PlayMode::Practice;
    PracticeMode _practiceMode = PracticeMode::Novice;
    VersusMode _versusMode = VersusMode::Casual;
    // For this run only: each load forgets it.
    bool _dontShowRegistrationWarningPrompt = false;
    bool _minimumAssetsInstalled = false;
    // Never stored.
    bool _hasUnsavedDeck = false;
    bool _isSwitchPrototypeTest = false;

    PlayMode _quickplayMode = PlayMode::Versus;
    PracticeMode _quickplayPracticeMode = PracticeMode::None;
    VersusMode _quickplayVersusMode = VersusMode::Casual;
    ArenaMode _quickplayArenaMode = ArenaMode::None;
    int32_t _quickplayCampaignId = 0;
    int32_t _quickplayCampaignActId = 0;

private:
    template <class Settings, class Visit>
    static void ForEachStored(Settings& settings, Visit visit);
};

// Names the settings that know their own key; see UserSetting.
ENUM(Setting, int32_t, SettingsVersion, ResolutionX, ResolutionY, Quality, IsFullScreen, MasterVolume,
     IsMasterVolumeMuted, MusicVolume, IsMusicMuted, IsPlaySoundInBackground, AllowSpectate, CurrentLanguage,
     UseTouchInput, DemoMode, UseChallengeTurnTimer, AutoMuteEmotes, ShowSubtitles, DoubleTapConfirm, PlayMode,
     PracticeMode, VersusMode, DontShowRegistrationWarningPrompt, MinimumAssetsInstalled, HasUnsavedDeck,
     IsSwitchPrototypeTest, IsMainMenuNavPrototype);
