/*
 * Connects the menu's three buttons, and the options keys of keyboard and gamepad, to the windows
 * they open.
 */
#include "tests/support/ui/StartMenu.h"

#include "engine/ui/Button.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(StartMenu, _welcomeButton, _optionsButton, _exitButton);

void StartMenu::Created() {
    _welcomeButton->OnClick.Add(this, [] { WinManager::Instance()->ShowWindow("WelcomeWin"); });
    _optionsButton->OnClick.Add(this, &StartMenu::ToggleOptions);
    _exitButton->OnClick.Add(this, [] { SettingsManager::Instance()->ShowQuitConfirmationPopup(); });
}

void StartMenu::FirstFrame() {
    // The window manager is first asked for here, a frame after Created, and must exist by then.
    auto input = WinManager::Instance()->GetUiInputController();
    input->OnOptions.Add(this, &StartMenu::ToggleOptions);
    input->OnGamepadOptions.Add(this, &StartMenu::ToggleOptions);
}

void StartMenu::ToggleOptions() {
    // While the settings are visible, the same key does nothing here.
    if (!_optionsController.IsSettingsWinVisible())
        _optionsController.ToggleWindow(OptionsData::GetOptionSet(OptionsData::OptionSet::MAIN_MENU_OPTIONS));
}
