#pragma once

#include "engine/Event.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestRewardDisplay.h"
#include "ui/input/QuorrinEvents.h"

class QuestNote;

// One quest, active or on offer: its note, how far the player is, and what it pays. Whoever shows it hears what the
// player does with it.
class QuestEntry : public Component,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public DeselectHandler,
                   public SubmitHandler,
                   public CancelHandler,
                   public IInspectChangeHandler {
    DESCRIBED(QuestEntry, Component)

public:
    Event<> OnQuestSkipped;
    Event<QuestEntry&> OnQuestClicked;
    Event<QuestEntry&> OnQuestPointerEnter;
    Event<QuestEntry&> OnQuestPointerExit;
    Event<QuestEntry&> OnGamepadSubmit;
    Event<> OnGamepadCancel;
    Event<QuestEntry&> OnGamepadDeselect;
    Event<QuestEntry&, bool> OnGamepadInspectChange;

    // The entry must be active.
    void SetData(const QuestDescription& questDescription, bool allowRemoveBtn);
    // Counts up to what the player owns now, so claim the quest's reward first.
    void PlayCompletion();
    void SetDataForChoice(const QuestChoiceStruct& questChoice);
    // Without progress, as for a choice.
    void UpdateUiExpanded(int32_t questTypenameHash, const QuestReward& reward);
    void StartNewQuestAnim(float delay);

    int32_t TypeNameHash() const { return _questDisplayData._typeNameHash; }
    bool IsExpanded() const { return _isExpanded; }
    bool IsEqualDisplayData(const QuestDescription& questDescription) const;
    Ref<Selectable> GetSelectable() const;

    // --- The arrow that replaces the quest ---

    // Also true while the arrow is hidden.
    bool IsPointerOnRemoveBtn() const;
    void HideRemoveBtn();
    void RestoreRemoveBtnVisibility();

    // --- What the player does ---

    void OnPointerEnter(PointerEvent&) override { OnQuestPointerEnter(*this); }
    void OnPointerExit(PointerEvent&) override { OnQuestPointerExit(*this); }
    void OnDeselect(UiEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;
    void OnInspectChange(InspectEventData& event) override;

private:
    // What the player has been shown. A new list of quests may differ.
    struct QuestDisplayData {
        int32_t _typeNameHash = 0;
        int32_t _numAchieved = 0;
        int32_t _numAchievedSeen = 0;
        bool _isChoice = false;

        friend bool operator==(const QuestDisplayData&, const QuestDisplayData&) = default;
    };

    void Created() override;

    void UpdateQuestDataUi(int32_t questTypeHash, const QuestReward& reward, bool isComplete = false);
    Routine ShowProgress(int32_t from, int32_t to, int32_t numRequired);
    void AskToRemove();
    static Routine Skip(int32_t questTypeHash, Ref<QuestEntry> entry);

    Ref<QuestNote> _note;
    Ref<QuestRewardDisplay> _reward;
    // All that tells how far the player is.
    Ref<SceneObject> _progress;
    Ref<Image> _progressBar;
    // At the end of the bar.
    Ref<Rectangle> _flame;
    Ref<Label> _progressText;
    Ref<Button> _removeButton;
    Ref<Button> _questButton;
    // Lights up around a new quest. May be missing.
    Ref<SceneObject> _newFx;
    bool _isExpanded = false;
    // Of a small entry whose quest is complete.
    float _heightWithThanks = 0;

    QuestDisplayData _questDisplayData;
    bool _showRemoveBtn = false;
    // Of any other entry.
    float _height = 0;
};
