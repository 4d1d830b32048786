#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "story/StoryPlace.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/loading/LoadingScreenRequest.h"

class Button;
class ChapterSelectIcon;
class ChapterSelectNewAllyWin;
class ChapterSelectRewardsWidget;
class ChapterSelectSkillsWidget;
class CinematicPlayer;
class LocalizeScrivenTelvo;
class Selectable;
class StoryCardChoiceWin;
class StoryMapModalController;
class StoryReport;

// A linear story: the chapters of an act in a row, and in front of the last picture of its film the one to play. Films,
// choices and allies come by themselves; the backend decides what they unlock.
class ChapterSelectWin : public Component, public IPageLeftHandler, public IPageRightHandler, public IAdvanceHandler {
    DESCRIBED(ChapterSelectWin, Component)

public:
    Event<const StoryPlace&> OnPlayPressed;

    // At the chapter that is due.
    void Show(int32_t campaignId);
    // At a chapter that the player has just left, without its film.
    void Resume(const StoryPlace& chapter);
    void Hide();

    // Switches Play off, until the story state switches it on again.
    void HandlePlayPressed();
    void TogglePlayButtonInteractable(bool isInteractable);

    const StoryPlace& Selected() const { return _selected; }
    int32_t VisibleActId() const { return _visibleActId; }

    void OnPageLeft(UiEvent& event) override;
    void OnPageRight(UiEvent& event) override;
    void OnAdvance(UiEvent& event) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    // --- The row and the controls ---

    void Open();
    std::optional<StoryPlace> GetHighestChapterIdWithUnseenEnding() const;
    // True when the selection has moved.
    bool HandleLastSelectedChapterIdWithNoEvents();
    void UpdateChapterIcons();
    void UpdateChapterIcon(ChapterSelectIcon& icon, const Chapter& chapter);
    void UpdateActButtons();
    // So many acts from the visible one; none beyond the ends.
    Ptr<Act> ActBeside(int step) const;
    void Page(int step);
    void GamepadSelectUnlockedChapterIcon(bool selectLowest);
    void HandleChapterIconPressed(int32_t chapterId);
    void HandleChapterIconGamepadNavigationSelected(const Ref<Selectable>& icon);
    void HandleChapterIconTreasureClicked(int32_t chapterId);
    Routine ShowTreasure();
    void ShowRules();

    void SetTitleTexts(const Chapter& chapter);
    void ShowControls(const Chapter& chapter);
    void ShowChapterWithoutCinematic();
    void SetHideOnSecondaryWindowListActive(bool isActive);
    void Focus(const Component& control);

    // --- What the chapter needs next: ChapterFlow.cpp ---

    void UpdateUi();
    bool IsEndingDue(const Chapter& chapter) const;
    void StartIntroSequence(float delaySeconds = 0, Ptr<CinematicData> overrideCinematicData = nullptr);
    void StartEndingSequence();
    Routine PlayChapterCinematic(float delaySeconds, Ptr<CinematicData> cinematic);
    Ptr<CinematicData> FindChapterCinematic() const;
    void ClearScreenFor(const CinematicData& cinematic);
    std::string DescribeSelection() const;
    void OnCinematicStarted();
    void OnCinematicEnded(int32_t cinematicId);
    void HandleIntroCinematicEnded(const Chapter& chapter, int32_t cinematicId);
    void HandleEndingCinematicEnded(const Chapter& chapter, int32_t cinematicId);
    // From a chapter without a match. False when nothing is unlocked behind it.
    bool MoveToNextChapter();
    void SettleOnLastChapter();

    Routine WaitFor(Ptr<StoryReport> report);
    Routine GoOnAfterIntro(Ptr<StoryReport> report);
    Routine GoOnAfterEnding(Ptr<StoryReport> report);
    Routine ShowNewAllyWinWaitToContinue(Ptr<Chapter> chapter);

    bool TryOfferSecondChoice(const Chapter& chapter);
    bool TryShowChapterEventIntroModal(const Ptr<ChapterEvent>& event);
    bool TryShowCardChoice(const Ptr<ChapterEvent>& event);
    void HandleOptionChosen(const Ptr<ChapterEvent>& event, int32_t choiceIndex);
    Routine SendChoice(Ptr<ChapterEvent> event, int32_t choiceIndex);

    Ref<LocalizeScrivenTelvo> _campaignTitle;
    Ref<LocalizeScrivenTelvo> _activeChapterText;
    Ref<SceneObject> _topContainer;
    std::vector<Ref<ChapterSelectIcon>> _chapterIcons;
    Ref<Button> _previousActButton;
    Ref<Button> _nextActButton;
    Ref<Button> _playButton;
    Ref<Button> _replayVideoButton;
    Ref<Button> _infoButton;
    Ref<CinematicPlayer> _cinematicPlayer;
    Ref<ChapterSelectSkillsWidget> _skillsWidget;
    Ref<ChapterSelectRewardsWidget> _rewardsWidget;
    Ref<ChapterSelectNewAllyWin> _newAllyWin;
    Ref<StoryCardChoiceWin> _cardChoiceWin;

    StoryPlace _selected;
    // Differs from the selected act while the player pages.
    int32_t _visibleActId = 0;
    DialogueModalType _currentCinematicType = DialogueModalType::None;
    RoutineHandle _cinematic;
    bool _areTitlesActive = false;
    // Since the window came up.
    bool _hasShownIntroCinematic = false;
    Ref<StoryMapModalController> _modal;
    // Until the film plays.
    std::unique_ptr<LoadingScreenRequest> _loadingScreen;
};
