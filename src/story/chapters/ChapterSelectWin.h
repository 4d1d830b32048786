#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Answer.h"
#include "engine/Component.h"
#include "story/chapters/ChapterSteps.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/loading/LoadingScreenRequest.h"

class ChapterSelectIcon;
class ChapterSelectNewAllyWin;
class ChapterSelectRewardsWidget;
class ChapterSelectSkillsWidget;
class CinematicPlayer;
class LocalizeScrivenTelvo;
class StoryCardChoiceWin;
class StoryMapModalController;
class StoryReport;

// A linear story: the chapters of an act in a row, and the selected one with its Play button in front of the last
// picture of its film. Films, choices and allies come by themselves; the backend decides what they unlock.
class ChapterSelectWin : public Component, public IPageLeftHandler, public IPageRightHandler, public IAdvanceHandler {
    DESCRIBED(ChapterSelectWin, Component)

public:
    Event<const StoryPlace&> OnPlayPressed;

    // Opens at the chapter that is due.
    void Show(int32_t campaignId);
    // Opens at a chapter that the player has just left, without its film.
    void Resume(const StoryPlace& chapter);
    void Hide();

    // Also switches the Play button off. The story state switches it on again when the match is given up.
    void HandlePlayPressed();
    void TogglePlayButtonInteractable(bool isInteractable);

    const StoryPlace& Selected() const { return _selected; }
    int32_t VisibleActId() const { return _visibleActId; }

    void OnPageLeft(UiEvent&) override { Page(-1); }
    void OnPageRight(UiEvent&) override { Page(1); }
    void OnAdvance(UiEvent& event) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    // --- The row and the controls ---

    void Open();
    StoryPlace FindDueChapter() const;
    std::optional<StoryPlace> GetHighestChapterIdWithUnseenEnding() const;
    StoryPlace FindChapterAfter() const;
    static StoryPlace HandleLastSelectedChapterIdWithNoEvents(StoryPlace selected);
    void UpdateChapterIcons();
    void UpdateChapterIcon(ChapterSelectIcon& icon, const Chapter& chapter);
    void UpdateActButtons();
    // The act that stands so many steps from the visible one; none beyond the ends.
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

    // --- The steps up to the Play button: ChapterSelectWinFlow.cpp ---

    void BeginSteps(float delaySeconds = 0);
    // Shows films, choices and allies until the chapter can be played.
    Routine ShowSteps(float delaySeconds);
    // False when no other chapter is unlocked.
    bool MoveToNextChapter();

    Routine StartIntroSequence();
    Routine StartEndingSequence();
    void ReplayIntro();
    Routine Replay();
    Routine PlayChapterCinematic(Ptr<CinematicData> cinematic);
    // For the log.
    std::string DescribeFilm() const;
    void HideControls();
    void ClearScreenFor(const CinematicData& cinematic);
    void OnCinematicStarted();
    Routine ShowNewAllyWinWaitToContinue();

    Routine OfferChoice(Ptr<ChapterEvent> event);
    bool TryShowCardChoice(const ChapterEvent& event, const Answer<int32_t>& chosen);
    void ShowDialogue(const ChapterEvent& event, const Answer<int32_t>& chosen);
    Routine WaitFor(Ptr<StoryReport> report);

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
    SeenSteps _seen;
    RoutineHandle _steps;
    DialogueModalType _currentCinematicType = DialogueModalType::None;
    bool _isFilmOver = false;
    bool _areTitlesActive = false;
    Ref<StoryMapModalController> _modal;
    // Covers the time until the film plays.
    std::unique_ptr<LoadingScreenRequest> _loadingScreen;
};
