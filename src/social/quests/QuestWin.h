#pragma once

#include <functional>

#include "engine/Component.h"

// The player's quests, and what has come of them.
// STAND-IN
class QuestWin : public Component {
    DESCRIBED(QuestWin, Component)

public:
    NESTED_ENUM(QuestDisplayMode, int32_t, AllQuests, OnlyQuestsThatHaveChanged, OnlyQuestsThatHaveCompleted);

    void SetQuestDisplayMode(QuestDisplayMode) {}
    void AddNewQuestHash(int32_t) {}
    void SetOnComplete(std::function<void()> onComplete) { _onComplete = std::move(onComplete); }
    void UpdateUi();

private:
    std::function<void()> _onComplete;
};
