#include "ui/windows/EscapableWindow.h"

#include "ui/windows/WinManager.h"

DESCRIBE(EscapableWindow) {}

bool EscapableWindow::HandleEscape() {
    WinManager::Instance()->GetUiInputController()->OnOptions();
    return true;
}

void EscapableWindow::Enabled() {
    WinManager::Instance()->GetUiInputController()->AddEscHandler(*this);
}

void EscapableWindow::Disabled() {
    if (auto windows = WinManager::Instance())
        windows->GetUiInputController()->RemoveEscHandler(*this);
}
