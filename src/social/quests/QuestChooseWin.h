#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"
#include "services/features/progress/Quests.h"

// The choice between new quests.
// STAND-IN
class QuestChooseWin : public Component {
    DESCRIBED(QuestChooseWin, Component)

public:
    std::function<void(int32_t questTypeHash)> OnQuestChoiceClicked;

    void UpdateUi(const std::vector<QuestChoiceStruct>&);
};
