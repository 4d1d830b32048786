#include "social/quests/QuestWin.h"

#include "ui/windows/WinManager.h"

DESCRIBE(QuestWin) {}

void QuestWin::UpdateUi() {
    WinManager::Instance()->DestroyWindow(Name());
    if (_onComplete)
        _onComplete();
}
