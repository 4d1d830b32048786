#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"
#include "services/features/progress/RewardRecords.h"
#include "story/dialogue/StoryDialogue.h"
#include "ui/windows/QuorrinWindow.h"

class ChapterEventRewardsWin;
class CinematicPlayer;
class LocalizeScrivenTelvo;
class StoryMapModalController;

// Offers a film of the chapter that the player has seen.
class StoryMapReplayCinematicWidget : public Component {
    DESCRIBED(StoryMapReplayCinematicWidget, Component)

public:
    Ref<LocalizeScrivenTelvo> TitleText;
    Ref<Button> ReplayButton;

    int32_t CinematicId = 0;
    DialogueModalType ModalType = DialogueModalType::None;

    // Hides itself for a film that the content lacks.
    void Offer(DialogueModalType type, int32_t cinematicId);
};

// What lies over the map of a chapter: its films and their replays, its dialogues, and the rewards of its events.
class StoryMapWin : public Component {
    DESCRIBED(StoryMapWin, Component)

public:
    // These three tell the id of the film.
    Event<int32_t> OnIntroCinematicEnded;
    Event<int32_t> OnEndingCinematicEnded;
    Event<DialogueModalType, int32_t> OnCinematicReplayRequested;
    Event<> OnCinematicStarted;
    Event<SceneObject&> OnModalCoinHolderReady;
    Event<const StoryDialogueData&, SceneObject&, int32_t> OnModalDialogueUpdated;

    // Plays the chapter's intro, or tells of its end at once when the player has seen it.
    void Show(const StoryPlace& place);
    void Hide();
    Ref<QuorrinWindow> QuorrinWin() const { return GetComponent<QuorrinWindow>(); }
    void ShowRewardsWin(const std::vector<AcceptRewardResult>& rewards, std::function<void()> onRewardsWinHidden);

    // --- Films ---

    // There is such a film, and the player has not seen the chapter's intro yet.
    bool ShouldShowChapterIntroCinematic() const;
    // Plays the requested film if it is on offer, and otherwise the one that the player's progress leads to.
    void StartCinematic(DialogueModalType type, int32_t requestedCinematicId = 0);
    void HideCinematicLoadingWin();

    void UpdateReplayWidgets();
    void ToggleReplayWidgetsVisibility(bool toggle);
    // `None` for a film that no widget has.
    DialogueModalType GetReplayWidgetCinematicTypeFromId(int32_t cinematicId) const;
    void UpdateReplayWidgetTo3dNavigation(const Ref<Selectable>& eventCoin);
    Ref<Selectable> GetFirstReplayWidgetSelectable() const;

    // --- Dialogues ---

    // The dialogue comes after the coin's flight. A newer one replaces one that still waits. False when it has no
    // lines.
    bool TryShowModal(StoryDialogue dialogue);
    void HideModal();
    // The dialogue lies behind the play window while that is open, and comes to the front when no match was begun.
    void PutModalBehind();
    void OfferChoiceAgain();
    // A dialogue is about to come.
    bool IsAnimating() const { return _modalShowCoroutine.IsRunning(); }
    // A dialogue, a film or rewards are up or about to come; each leads on by itself.
    bool IsBusy() const;

private:
    void Created() override;
    void Disabled() override { _currentCinematicType = DialogueModalType::None; }

    void TakeModal(SceneObject& window);
    void HandleCinematicEnded(int32_t cinematicId);
    Routine ShowModalDelayed(StoryDialogue dialogue);
    static void GoOnWithout(const StoryDialogue& dialogue);

    Ref<SceneObject> _titlePlate;
    Ref<LocalizeScrivenTelvo> _chapterTitle;
    // From left to right.
    std::vector<Ref<StoryMapReplayCinematicWidget>> _replayWidgets;
    Ref<CinematicPlayer> _cinematicPlayer;
    Ref<ChapterEventRewardsWin> _rewardsWin;
    float _animDelayChapterModal = 0.2f;
    float _animDelayChapterEventModal = 1;

    StoryPlace _place;
    DialogueModalType _currentCinematicType = DialogueModalType::None;
    // The chapters of linear stories use the same one.
    Ref<StoryMapModalController> _modal;
    RoutineHandle _modalShowCoroutine;
};
