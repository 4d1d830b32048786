#pragma once

#include "menu/overlay/QuestDock.h"

class QuestEntry;
class QuestList;

// The quests behind their button in the bars of the menus.
class OverlayQuests : public QuestDock {
    DESCRIBED(OverlayQuests, QuestDock)

public:
    void UpdateUi() override;
    void Open() override;
    void SetAllowQuestClickCallback(bool isAllowed) override;

private:
    void Created() override;
    void HandleOnQuestClicked(QuestEntry& entry);

    Ref<QuestList> _questList;
};
