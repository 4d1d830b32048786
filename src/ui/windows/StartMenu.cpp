/*
 * Prepares the main menu: first the language, then the buttons, and from the first frame on the
 * options input and the sounds. The options button and both input events lead to ToggleOptions,
 * which opens the settings window.
 */
#include "ui/windows/StartMenu.h"

#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "config/GameConfigurationLoad.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(StartMenu) {
    FIELD(_welcomeButton);
    FIELD(_optionsButton);
    FIELD(_exitButton);
}

void StartMenu::Created() {
    LocalizedLanguage language = SettingsManager::Instance()->GetCurrentLanguage();
    LocalizationManager::Initialize(language);
    LocalizationManager::SetLanguage(language, false);

    _welcomeButton->OnClick.Add(this, [] { WinManager::Instance()->ShowWindow("WelcomeWin"); });
    _optionsButton->OnClick.Add(this, &StartMenu::ToggleOptions);
    _exitButton->OnClick.Add(this, [] { SettingsManager::Instance()->ShowQuitConfirmationPopup(); });
}

void StartMenu::FirstFrame() {
    StartRoutine(BringInSounds());
    auto input = WinManager::Instance()->GetUiInputController();
    input->OnOptions.Add(this, &StartMenu::ToggleOptions);
    input->OnGamepadOptions.Add(this, &StartMenu::ToggleOptions);
}

// A routine, because the steps build on each other: the effects wait for the preloaded assets, and
// the music starts only once a configuration is there.
Routine StartMenu::BringInSounds() {
    co_await WaitUntil(&AssetCatalog::PreLoadComplete);
    co_await AudioPlaybackManager::LoadSfx();
    // A configuration that is already loaded is kept. Otherwise Update is called once a frame
    // until it returns true.
    if (!GameManager::Instance().Config) {
        auto load = GameManager::Instance().Initialize();
        while (!load->Update())
            co_await NextFrame();
    }
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MainMenuState);
}

// A settings window that is already visible stays as it is.
void StartMenu::ToggleOptions() {
    if (!_optionsController.IsSettingsWinVisible())
        _optionsController.ToggleWindow(OptionsData::GetOptionSet(OptionsData::OptionSet::MAIN_MENU_OPTIONS));
}
