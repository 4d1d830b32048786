/*
 * Has the window manager destroy its window as soon as it is shown.
 */
#include "modes/ranked/RankedResultWin.h"

#include "ui/windows/WinManager.h"

DESCRIBE(RankedResultWin) {}

void RankedResultWin::ShowWindow(DisplayMode, const std::string&, const std::string&) {
    WinManager::Instance()->DestroyWindow("RankedResultWin");
}
