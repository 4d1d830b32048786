/*
 * Reads the demo setting once, shows the notice if it is set, and returns it.
 */
#include "menu/DemoMode.h"

#include "ui/settings/SettingsManager.h"
#include "ui/windows/PassingNotices.h"

bool RefusesInDemo() {
    const bool isDemo = SettingsManager::Instance()->DemoMode();
    if (isDemo)
        PassingNotices::Instance()->ShowDemoPopup();
    return isDemo;
}
