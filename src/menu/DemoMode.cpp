#include "menu/DemoMode.h"

#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

bool RefusesInDemo() {
    const bool isDemo = SettingsManager::Instance()->DemoMode();
    if (isDemo)
        WinManager::Instance()->ShowDemoPopup();
    return isDemo;
}
