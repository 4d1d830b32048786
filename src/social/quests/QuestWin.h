#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"
#include "services/features/progress/Quests.h"
#include "ui/windows/UiInputController.h"

class LocalizeScrivenTelvo;
class QuestList;
class QuorrinWindow;

// Leads through the news of quests, tap by tap: what has moved, what is done and paid, what is new.
class QuestWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(QuestWin, Component)

public:
    // `AllQuests` are those that are not completed yet.
    NESTED_ENUM(QuestDisplayMode, int32_t, AllQuests, OnlyQuestsThatHaveChanged, OnlyQuestsThatHaveCompleted);

    static bool HasUnseenProgress(const QuestDescription& quest);
    // Tells the backend that the player knows all quests now.
    static void MarkNewQuestsSeen();
    // Shows nothing when the player knows all of it; `onComplete` runs either way. Without one, the player has opened
    // the window, and may close it by Escape.
    static void ShowQuestWin(bool expandLastQuest, std::function<void()> onComplete);

    void SetQuestDisplayMode(QuestDisplayMode mode) { _questDisplayMode = mode; }
    void AddNewQuestHash(int32_t questHash);
    // Runs once, when the window closes.
    void SetOnComplete(std::function<void()> onComplete) { _onComplete = std::move(onComplete); }
    void UpdateUi();

    bool IsFinished() const { return _isFinished; }
    bool IsWaitingForUserInput() const;

    bool HandleEscape() override;

private:
    using Descriptions = std::vector<Ptr<QuestDescription>>;

    void Created() override;
    void Enabled() override { _isFinished = false; }
    void Disabled() override { _lastShownDisplayMode = QuestDisplayMode::AllQuests; }

    bool HasQuestsToShow() const;
    void ShowQuests();
    void ShowList(const Descriptions& quests);
    void UpdateDirections();
    void HandleQuestsRefreshed();
    bool ShouldUpdateUi() const;

    void ShowNoDataDialog();
    Routine WaitForQuests();

    Routine AcceptQuestRewards(Descriptions quests);
    Routine AcceptLeftRewards();
    Routine ClaimRewards(std::function<void(bool isClaimed)> onEnd);
    void ShowCompletedNext();
    void ShowQuestChoices();

    void HandleOnBackgroundClick();
    void Close();

    Ref<QuestList> _questList;
    // Pictures that fill the empty place beside a single quest.
    Ref<SceneObject> _oldNotices;
    Ref<Button> _background;
    Ref<SceneObject> _directionsTextContainer;
    Ref<LocalizeScrivenTelvo> _directionsText;
    Ref<LocalizeScrivenTelvo> _hint;
    Ref<SceneObject> _headerContainer;
    Ref<QuorrinWindow> _quorrinWindow;

    QuestDisplayMode _questDisplayMode = QuestDisplayMode::AllQuests;
    QuestDisplayMode _lastShownDisplayMode = QuestDisplayMode::AllQuests;
    std::function<void()> _onComplete;
    bool _isFinished = false;
    // Rewards were claimed, so new quests may have come.
    bool _checkForNewQuests = false;
    bool _isTurningPage = false;
    // Taps do nothing while one of these runs.
    RoutineHandle _waitingForRefresh;
    RoutineHandle _waitingForRewardsAccept;
};
