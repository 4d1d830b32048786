#pragma once

#include <map>
#include <string>

#include "base/ClassWide.h"
#include "engine/Singleton.h"
#include "engine/draw/Screen.h"
#include "services/features/matches/ArenaType.h"
#include "services/features/matches/MatchCampaignDesc.h"
#include "ui/settings/RetryMatchRequestData.h"
#include "ui/settings/SettingsData.h"
#include "ui/settings/UserSetting.h"

// Owns the player's settings: loads them at the start, applies them and saves them. Knows which input the player uses,
// and keeps small facts that screens and matches leave for each other.
class SettingsManager : public Singleton<SettingsManager> {
    DESCRIBED(SettingsManager, Component)

public:
    NESTED_ENUM(InputType, int32_t, Mouse, Touch, Gamepad);

    // --- All settings together ---

    void LoadSettings();
    void SaveSettings();
    void ApplySettings();
    // For a window that may be cancelled.
    void BackupSettings();
    void RevertSettings();
    // All others stay as the player has chosen them.
    void RevertVideoSettings();
    // The player may have resized the window, which is no change to be confirmed or taken back.
    void FollowWindow();
    bool AreVideoSettingsModified() const;
    SettingsData GetSettings() const { return _settings; }
    // The version that the store had when it was loaded.
    int32_t LoadedVersion = 0;

    // --- Picture: seen with the next ApplySettings ---

    void SetResolution(const Screen::Resolution& resolution);
    // The window's, or what the player has just chosen, as far as this screen has room for it.
    Screen::Resolution ResolutionHere() const;
    void SetIsFullScreen(bool isFullScreen);
    void SetQuality(SettingsData::VideoQuality quality);

    // --- Sound: heard at once ---

    void SetMasterVolume(float volume) { SetSound(_settings.MasterVolume, volume); }
    void SetIsMasterVolumeMuted(bool isMuted) { SetSound(_settings.IsMasterVolumeMuted, isMuted); }
    void SetMusicVolume(float volume) { SetSound(_settings.MusicVolume, volume); }
    void SetIsMusicMuted(bool isMuted) { SetSound(_settings.IsMusicMuted, isMuted); }
    void SetIsPlaySoundInBackground(bool plays);

    // --- Others, which the next save writes ---

    bool AllowSpectate() const { return _settings.AllowSpectate; }
    // Turning it off also sends away those who watch now.
    void SetAllowSpectate(bool allows);
    bool AutoMuteEmotes() const { return _settings.AutoMuteEmotes; }
    void SetAutoMuteOpponentEmotes(bool mutes) { _settings.AutoMuteEmotes = mutes; }
    bool ShowSubtitles() const { return _settings.ShowSubtitles; }
    void SetShowSubtitles(bool shows) { _settings.ShowSubtitles = shows; }
    bool UseChallengeTurnTimer() const { return _settings.UseChallengeTurnTimer; }
    void SetUseChallengeTurnTimer(bool uses) { _settings.UseChallengeTurnTimer = uses; }
    void SetUseTouchInput(bool uses);
    bool DemoMode() const { return _settings.DemoMode; }
    void SetDemoMode(bool isDemo) { _settings.DemoMode = isDemo; }
    UserSettingBool& DoubleTapToEndTurn();
    // Saved on its own.
    UserSettingBool& ShowExpandedChat();

    // --- Written at once ---

    LocalizedLanguage GetCurrentLanguage() const { return _settings.CurrentLanguage; }
    // By the player's choice; saves all settings.
    void SetCurrentLanguage(LocalizedLanguage language);
    // After a failed change: the texts are those of this language again.
    void RestoreCurrentLanguage(LocalizedLanguage language);

    void SetPlayMode(SettingsData::PlayMode mode) {
        SetAndWrite(SettingsData::Setting::PlayMode, _settings._playMode, mode);
    }
    void SetPracticeMode(SettingsData::PracticeMode mode) {
        SetAndWrite(SettingsData::Setting::PracticeMode, _settings._practiceMode, mode);
    }
    void SetVersusMode(SettingsData::VersusMode mode) {
        SetAndWrite(SettingsData::Setting::VersusMode, _settings._versusMode, mode);
    }
    void SetDontShowRegistrationWarningPrompt(bool dontShow) {
        SetAndWrite(SettingsData::Setting::DontShowRegistrationWarningPrompt,
                    _settings._dontShowRegistrationWarningPrompt, dontShow);
    }
    void SetMinimumAssetsInstalled(bool areInstalled) {
        SetAndWrite(SettingsData::Setting::MinimumAssetsInstalled, _settings._minimumAssetsInstalled, areInstalled);
    }
    void SetIsSwitchPrototypeTest(bool isTest);
    void SetQuickplayData(SettingsData::PlayMode quickplayMode, SettingsData::PracticeMode practiceMode,
                          SettingsData::VersusMode versusMode, SettingsData::ArenaMode arenaMode, int32_t campaignId,
                          int32_t actId);
    // What the quick-play button starts. A choice that can no longer be played gives way to the default.
    SettingsData::PlayMode GetValidQuickPlayMode();

    // --- Input ---

    // Already right for the press with which the player takes up another device.
    InputType CurrentInputType() const;
    bool UseTouchInput() const { return CurrentInputType() == InputType::Touch; }
    // Whether a gamepad leads through windows and controls. That is switched off in the client; tests switch it on.
    static bool UseGamepad();
    static ClassWide<bool> LetsGamepadsLead;
    // On a touch screen only while a finger rests on it.
    bool CanShowTooltips() const;

    // --- The application ---

    // Asks first.
    void ShowQuitConfirmationPopup();
    void QuitApplication();
    // Outside of production it also names the backend, and switches the frame counter on.
    std::string GetVersionString();
    void EnableFPSCounter(bool isEnabled);
    static bool IsDeviceLikelyToOutOfMemoryCrash();

    // --- What screens and matches leave for each other ---

    bool HasGameLoaded = false;
    bool HasShownQuests = false;
    SettingsData::EndGameType GameCompletionType = SettingsData::EndGameType::None;
    MatchCampaignDesc LastMatchCampaignDesc;
    ArenaType LastArenaType = ArenaType::Unknown;
    Ptr<RetryMatchRequestData> LastRetryMatchRequestData = Make<RetryMatchRequestData>();
    bool DontShowRegistrationWarningPromptNonPersistent = false;
    // By the name of its class.
    std::string CurrentState;
    bool IsFriendsWinOpen = false;
    // True while a deck is open in the editor.
    bool HasUnsavedDeck() const { return _hasUnsavedDeck; }
    void SetHasUnsavedDeck(bool hasUnsavedDeck) { _hasUnsavedDeck = hasUnsavedDeck; }

    void ClearAllLastData();

private:
    void OnRegistration() override;
    void EachFrame() override;
    void Paused(bool) override { ApplyAudioSettings(); }
    void Quitting() override;

    template <class T>
    void SetSound(T& setting, T value) {
        setting = value;
        ApplyAudioSettings();
    }
    template <class T>
    void SetAndWrite(SettingsData::Setting name, T& setting, T value) {
        setting = value;
        _settings.WriteToPrefs({name});
    }
    void ApplyScreen();
    bool IsOnScreen(const SettingsData& settings) const;
    static void UpdateBrannicQuality(SettingsData::VideoQuality quality);
    void ApplyAudioSettings() const;
    void ApplyTouchInput() const;
    void DetectInput();
    bool IsPlayable(SettingsData::PlayMode quickplayMode) const;
    Routine QuitWithout(int64_t emptyDeckId);

    SettingsData _settings;
    SettingsData _settingsBack;
    // What the settings asked for when they were last applied, and what the screen had room for.
    Screen::Resolution _chosenSize, _givenSize;
    InputType _currentInputType = InputType::Mouse;
    bool _hasFocus = true;
    bool _hasUnsavedDeck = false;
    Ptr<UserSettingBool> _showExpandedChat;
    std::map<Setting, Ptr<IUserSetting>> UserSettings;
    // Empty unless a window may be cancelled.
    std::map<Setting, Ptr<IUserSetting>> UserSettingsBack;
};
