#pragma once

#include <optional>

#include "menu/overlay/QuestDock.h"
#include "ui/loading/LoadingScreenRequest.h"

class QuestEntry;
class QuestList;

// The quests behind their button in the bars of the menus.
class OverlayQuests : public QuestDock {
    DESCRIBED(OverlayQuests, QuestDock)

public:
    void UpdateUi() override;
    void Open() override;
    void SetAllowQuestClickCallback(bool isAllowed) override;
    bool IsChoosing() const override;

private:
    void Created() override;
    void HandleOnQuestChoiceClicked(int32_t questTypeHash);
    void HandleOnQuestClicked(QuestEntry& entry);

    Ref<QuestList> _questList;
    // From the choice of a quest until the new list is here.
    std::optional<LoadingScreenRequest> _choosing;
};
