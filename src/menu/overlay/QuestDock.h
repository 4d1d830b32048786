#pragma once

#include <functional>

#include "engine/Component.h"

// The list of quests that pops out of its button in the bars. Whoever knows the quests fills it.
class QuestDock : public Component {
    DESCRIBED(QuestDock, Component)

public:
    // A press on a quest. The listener answers whether it has led somewhere.
    Event<int32_t, const std::function<void(bool isHandled)>&> OnQuestListEntry;
    // Raised when there are no quests to show: the list closes.
    Event<> OnGivenUp;

    // Shows the quests as they are now, while the list is visible.
    virtual void UpdateUi() = 0;
    // The player looks at them: they count as seen, and a choice that waits is offered.
    virtual void Open() = 0;
    // Whether a press on a quest raises the event.
    virtual void SetAllowQuestClickCallback(bool isAllowed) = 0;
};
