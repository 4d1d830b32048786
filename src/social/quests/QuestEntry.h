#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/cards/Keywords.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/progress/Quests.h"
#include "social/LatestPicture.h"
#include "ui/input/QuorrinEvents.h"

class LocalizeScrivenTelvo;
class QuestEntryCompletionWidget;

// One quest, active or on offer: who gives it, what to do, how far the player is and what it pays.
class QuestEntry : public Component,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public DeselectHandler,
                   public SubmitHandler,
                   public CancelHandler,
                   public IInspectChangeHandler {
    DESCRIBED(QuestEntry, Component)

public:
    struct Reward {
        // What a quest pays, or one that is on offer.
        static Reward Of(const auto& quest) {
            return {quest.numGold, quest.numGems, quest.numCardPacks, quest.cardPackType};
        }

        int32_t numGold = 0;
        int32_t numGems = 0;
        int32_t numCardPacks = 0;
        std::string cardPackType;
    };

    Event<> OnQuestSkipped;
    Event<QuestEntry&> OnQuestClicked;
    Event<QuestEntry&> OnQuestPointerEnter;
    Event<QuestEntry&> OnQuestPointerExit;
    Event<QuestEntry&> OnGamepadSubmit;
    Event<> OnGamepadCancel;
    Event<QuestEntry&> OnGamepadDeselect;
    Event<QuestEntry&, bool> OnGamepadInspectChange;

    // The entry must be active. A completed quest counts up to what the player owns now, so claim its reward first.
    void SetData(const QuestDescription& questDescription, bool allowRemoveBtn);
    void StartNewQuestAnim(float delay);
    void SetDataForChoice(const QuestChoiceStruct& questChoice);
    void UpdateUiExpanded(int32_t questTypenameHash, const Reward& reward);

    int32_t TypeNameHash() const { return _questDisplayData._typeNameHash; }
    bool IsExpanded() const { return _isExpanded; }
    bool IsEqualDisplayData(const QuestDescription& questDescription) const;
    Ref<Selectable> GetSelectable() const;

    // Also true while the arrow to replace the quest is hidden.
    bool IsPointerOnRemoveBtn() const;
    void HideRemoveBtn();
    void RestoreRemoveBtnVisibility();

    void OnPointerEnter(PointerEvent&) override;
    void OnPointerExit(PointerEvent&) override;
    void OnDeselect(UiEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;
    void OnInspectChange(InspectEventData& event) override;

private:
    struct QuestDisplayData {
        int32_t _typeNameHash = 0;
        int32_t _numAchieved = 0;
        int32_t _numAchievedSeen = 0;
        bool _isChoice = false;

        friend bool operator==(const QuestDisplayData&, const QuestDisplayData&) = default;
    };

    // Where a reward is shown. A quest pays in one kind of thing.
    struct Payment {
        Ref<Image> Icon;
        // May be missing.
        Ref<QuestEntryCompletionWidget> Counter;
        int32_t Count = 0;
        // What the player owns of it once the reward is claimed.
        int32_t Owned = 0;
        // The icon's picture, where it depends on the quest.
        std::string Picture = {};
    };

    void Created() override;

    void UpdateQuestDataUi(int32_t questTypeHash, bool isComplete);
    void ShowPicture(LatestPicture& picture, const Ref<Image>& image, const std::string& path);
    void ShowBanner(const std::string& name);
    Routine LoadBannerMaterial();
    Payment FindPayment(int32_t questTypeHash, const Reward& reward) const;
    void ShowReward(const Payment& payment);
    void PlayCompletion(const Payment& payment);
    Routine ShowProgress(int32_t from, int32_t to, int32_t numRequired);

    // Shows what the quest's keyword means, as cards do.
    void ExplainKeyword() const;

    void AskToRemove();
    static Routine Skip(int32_t questTypeHash, Ref<QuestEntry> entry);

    Ref<Image> _questImage;
    Ref<Image> _bannerImage;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<LocalizeScrivenTelvo> _gameText;
    Ref<LocalizeScrivenTelvo> _descriptionText;
    // All that tells how far the player is.
    Ref<SceneObject> _progress;
    Ref<Image> _progressBar;
    // At the end of the bar.
    Ref<Rectangle> _flame;
    Ref<Label> _progressText;
    Ref<Label> _rewardLevelText;
    Ref<Image> _rewardGoldImage;
    Ref<Image> _rewardGemImage;
    Ref<Image> _rewardPackImage;
    Ref<Image> _rewardCardBackImage;
    Ref<Button> _removeButton;
    Ref<Button> _questButton;
    // Each may be missing.
    Ref<QuestEntryCompletionWidget> _goldCompletionWidget;
    Ref<QuestEntryCompletionWidget> _gemsCompletionWidget;
    Ref<QuestEntryCompletionWidget> _packsCompletionWidget;
    Ref<QuestEntryCompletionWidget> _cardBackCompletionWidget;
    std::vector<Ref<SceneObject>> _sharedCompletionElements;
    Ref<SceneObject> _newFx;
    bool _isExpanded = false;
    // The keywords that the goals of quests name, by the unique name of the quest.
    std::map<std::string, UIGameMechanicTypes> _keywords;

    QuestDisplayData _questDisplayData;
    bool _showRemoveBtn = false;
    LatestPicture _portrait;
    LatestPicture _banner;
    LatestPicture _rewardIcon;
    LatestPicture _flyInIcon;
};
