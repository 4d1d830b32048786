#include "social/quests/QuestChooseWin.h"

#include "ui/windows/WinManager.h"

DESCRIBE(QuestChooseWin) {}

void QuestChooseWin::UpdateUi(const std::vector<QuestChoiceStruct>&) {
    WinManager::Instance()->DestroyWindow(Name());
}
