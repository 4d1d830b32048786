#include "ui/windows/StartMenu.h"

#include "engine/ui/Button.h"
#include "services/core/HigherFloors.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsData.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(StartMenu) {
    FIELD(_welcomeButton);
    FIELD(_exitButton);
}

void StartMenu::Created() {
    SettingsData settings;
    settings.LoadFromPrefs();
    LocalizationManager::Initialize(settings.CurrentLanguage);
    LocalizationManager::SetLanguage(settings.CurrentLanguage, false);

    _welcomeButton->OnClick.Add(this, [] { WinManager::Instance()->ShowWindow("WelcomeWin"); });
    _exitButton->OnClick.Add(this, &AskWhetherToQuit);
}

void StartMenu::AskWhetherToQuit() {
    WinManager::Instance()->Popup()->Show({.TitleText = LocalizationManager::GetText("exitApplication.confirm.title"),
                                           .BodyText = LocalizationManager::GetText("exitApplication.confirm.message"),
                                           .ImageType = UIPopupWindow::GenericImageType::ExitGame,
                                           .ConfirmBtnText = LocalizationManager::GetText("common.dialog.yes"),
                                           .CancelBtnText = LocalizationManager::GetText("common.dialog.no"),
                                           .ClickingBackgroundTriggersHide = true,
                                           .ConfirmCallback = [] { HigherFloors::QuitApplication(); }});
}
