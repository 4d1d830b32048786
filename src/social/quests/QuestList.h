#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestWin.h"

class QuestEntry;

// The quests that the player is on.
// STAND-IN
class QuestList : public Component {
    DESCRIBED(QuestList, Component)

public:
    NESTED_ENUM(QuestFilterType, int32_t, All, OnlyNPEQuests, OnlyNonNPEQuests);

    Event<> OnQuestSkipped;
    Event<QuestEntry&> OnQuestClicked;

    void UpdateUi(const std::vector<Ptr<QuestDescription>>&, QuestWin::QuestDisplayMode,
                  bool /*expandedEntryIgnoreLayout*/, QuestFilterType) {}
    void SetAllowQuestSkip(bool) {}
    void SetAllowQuestClickCallback(bool) {}
    void ProcessQuestEntryClick(QuestEntry&) {}
};
