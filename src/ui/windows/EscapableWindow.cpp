/*
 * Hands an Escape to the input controller's OnOptions and reports it as handled.
 */
#include "ui/windows/EscapableWindow.h"

#include "ui/windows/WinManager.h"

DESCRIBE(EscapableWindow) {}

bool EscapableWindow::HandleEscape() {
    WinManager::Instance()->GetUiInputController()->OnOptions();
    return true;
}
