/*
 * Closes by its button or by Escape, for which it is registered only while enabled; closing hides
 * it by name.
 */
#include "ui/windows/WelcomeWin.h"

#include "engine/ui/Button.h"
#include "ui/windows/WinManager.h"

DESCRIBE(WelcomeWin) {
    FIELD(_closeButton);
}

void WelcomeWin::Created() {
    _closeButton->OnClick.Add(this, &WelcomeWin::Close);
}

void WelcomeWin::Enabled() {
    WinManager::Instance()->GetUiInputController()->AddEscHandler(*this);
}

void WelcomeWin::Disabled() {
    // Without a manager there is nothing to sign off from.
    if (auto manager = WinManager::Instance())
        manager->GetUiInputController()->RemoveEscHandler(*this);
}

bool WelcomeWin::HandleEscape() {
    Close();
    return true;
}

void WelcomeWin::Close() {
    WinManager::Instance()->HideWindow(Name());
}
