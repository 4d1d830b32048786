/*
 * Closes the welcome window by either button or by escape, all through Close.
 */
#include "tests/support/ui/WelcomeWin.h"

#include "engine/ui/Button.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/WinManager.h"

DESCRIBE(WelcomeWin, _closeButton, _okButton);

void WelcomeWin::Created() {
    _closeButton->OnClick.Add(this, &WelcomeWin::Close);
    _okButton->OnClick.Add(this, &WelcomeWin::Close);
    // The label may still be inactive at this point, so the search includes inactive objects.
    if (PlatformUtils::IsGamepadAllowed())
        _okButton->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetKey(LocalizationKeys::Common_Dialog_Ok_Gamepad);
}

bool WelcomeWin::HandleEscape() {
    Close();
    // Tells the caller that the key has been used.
    return true;
}

void WelcomeWin::Close() {
    WinManager::Instance()->HideWindow(Name());
}
