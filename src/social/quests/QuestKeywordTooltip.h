#pragma once

#include <map>
#include <string>

#include "config/cards/Keywords.h"
#include "ui/input/QuorrinEvents.h"

// Beside a `QuestEntry`: while the pointer rests there, explains the keyword that the quest's goal names, as cards do.
class QuestKeywordTooltip : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(QuestKeywordTooltip, Component)

public:
    void OnPointerEnter(PointerEvent&) override;
    void OnPointerExit(PointerEvent&) override;

private:
    // By the unique name of the quest.
    std::map<std::string, UIGameMechanicTypes> _keywords;
};
