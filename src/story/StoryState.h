#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Event.h"
#include "menu/State.h"
#include "services/core/AccountWide.h"
#include "services/features/matches/MatchCampaignDesc.h"
#include "services/features/progress/CampaignProgress.h"
#include "services/features/progress/RewardRecords.h"
#include "services/features/progress/StoryPlace.h"
#include "story/map/StoryMapSelection.h"
#include "ui/loading/LoadingScreenRequest.h"

class ChapterSelectWin;
class EpisodeSelectWin;
class StoryMap3dUI;
class StoryMapWin;
class StoryReport;

// A story: the row of chapters of a linear one, or episodes and their maps. Its windows only tell what the player does;
// the order of films, dialogues, matches and rewards is decided here.
class StoryState : public State {
    DESCRIBED(StoryState, State)

public:
    // Set what the state shows when it is entered next. Only puzzles need the act.
    static void SetSelectedCampaignId(int32_t campaignId) { *_selectedCampaignId = campaignId; }
    static void SetSelectedActId(int32_t actId) { *_selectedActId = actId; }
    static int32_t GetSelectedGampaignId() { return *_selectedCampaignId; }

    struct Match {
        MatchCampaignDesc Place;
        UniqueResourceId Scenario;
        IUserCampaignChoice IntroChoice;
        // Without a deck to choose, the match begins at once.
        bool AsksForDeck = false;
    };
    Event<const Match&> OnMatchChosen;
    // Called when the match that was chosen will not be played.
    void HandleMatchGivenUp();
    // A dialogue waits behind the play window until the match is sought, or the player leaves for the deck editor.
    void HideDialogue();

    ScreenLook Look() const override;
    Routine StartExiting(std::string newState) override;
    bool LeavesWithoutBlack() const override { return _hasFadedByItself; }
    bool OnBack() override;

private:
    // What the player has just seen or chosen, and the backend has yet to confirm.
    NESTED_ENUM(WaitForRefreshState, int32_t, None, ChapterIntroModalShown, ChapterEventIntroModalChosen,
                ChapterEventEndingModalChosen, ChapterEndingCinematicEnded);

    // The match that the play window was asked for. Whoever comes back from another state finds that window again.
    // A match without it would begin unasked.
    struct Launch {
        StoryPlace Place;
        Ptr<ChapterEvent> Event;
        // The answer in the dialogue before the match; below 0 without one.
        int32_t IntroChoiceIndex = -1;
    };

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void HideForPurchasePicker() override;

    // --- Entering, waiting and leaving ---

    Routine EnterWithNews();
    void Enter();
    void EnterMapStory(const Campaign& campaign);
    // True only once for each match.
    bool IsBackFromVictory() const;
    void ShowCampaignMissing();
    void ShowLoadingScreen(const LoadingScreenOptions& options = {});
    // Missing progress leads to the main menu, and so does a failed report of what the story needs to go on. Its
    // `vitalStep` says for the log who has reported what; without one, the player goes on.
    struct VitalStep {
        std::string Who;
        std::string What;
    };
    Routine WaitForDataRefresh(Ptr<StoryReport> report, WaitForRefreshState waitingState,
                               std::optional<VitalStep> vitalStep = {});
    Routine RefreshWhenLate(Ptr<StoryReport> report, WaitForRefreshState waitingState);
    void HandleOnBack() { ChangeState("MainMenu"); }
    Routine FadeOutMap();
    bool IsMapActive() const;
    bool IsEpisodeSelectWinActive() const;

    // --- Matches ---

    void HandleChapterPlayPressed(const StoryPlace& chapter);
    void OnChapterEventScenarioSelected(Launch launch);
    void ShowScenarioMissing();
    void LogErrorsChapterSelectWinOnPlay() const;

    // --- Between episodes and maps: StoryStateNavigation.cpp ---

    void HandleEpisodeSelected(StoryPlace chapter);
    Routine OpenChosenEpisode(StoryPlace chapter);
    Routine ShowEpisodeSelectWindow(bool showFromStoryMap);
    Routine LoadEpisodeSelectWindow();
    Routine GoBackToEpisodes();
    bool TryGoToPuzzleMap();
    bool SelectHighestUnlockedEpisode();
    void HandleEpisodeMapPurchasePressed();
    void HandleOnEpisodeMapPurchasePickerClose();
    Routine RefreshEpisodes();

    // --- The events of a chapter: StoryStateEvents.cpp ---

    void OnEventCoinPressed(const Ptr<ChapterEvent>& event, const Ref<Selectable>& coin);
    bool TryShowEventModal(const Ptr<ChapterEvent>& event, DialogueModalType type);
    void OnChapterEventIntroModalChoiceMade(const Ptr<ChapterEvent>& event, int32_t choiceIndex);
    Routine CompleteDialogueEvent(Ptr<ChapterEvent> event, std::optional<int32_t> newChoiceIndex);
    Routine AcceptAndShowCardRewards(std::vector<RewardDescription> descriptions);
    Routine OnChapterEventEndingModalChoiceMade(Ptr<ChapterEvent> event, int32_t choiceIndex);
    void HandleCoinsShown();
    bool TryReturnFromMatch();
    void HandleIncompleteHiddenChapterEvents();

    // --- How a chapter begins and ends: StoryStateChapters.cpp ---

    void HandleMapShown();
    bool TryShowChapterModal(DialogueModalType type, std::function<void()> onDone);
    Routine OnChapterIntroModalComplete();
    Routine DelayedRevealCinematic();
    void ShowMap();
    Routine Replay(DialogueModalType type, int32_t cinematicId);
    void TryShowFirstTimeChapterEndingFlow();
    void OnChapterEndingModalComplete();
    const GatedCinematic* FindEnding() const;
    bool IsEndingMissed() const;
    bool IsEndingHeldBack(const Chapter& chapter, const GatedCinematic& ending) const;
    Routine OnChapterEndingCinematicEnded(int32_t cinematicId);
    void OnChapterEndingComplete();

    static AccountWide<int32_t> _selectedCampaignId;
    static AccountWide<int32_t> _selectedActId;

    Ref<StoryMap3dUI> _storyMap3dUI;
    Ref<ChapterSelectWin> _chapterSelectWin;
    Ref<StoryMapWin> _storyMapWin;

    std::optional<StoryMapSelection> _mapSelection;
    // Loaded when it is needed for the first time.
    Ref<EpisodeSelectWin> _episodeSelectWin;
    StoryPlace _currentChapterInfo;
    std::unique_ptr<LoadingScreenRequest> _loadingScreen;
    // Leads from one screen of the story to another. Back does nothing until it has ended.
    RoutineHandle _transition;
    bool _hasFadedByItself = false;
    // The only way from a map that leads through black.
    bool _goesBackFromPuzzle = false;

    // The following members are kept while the player visits another state.
    std::optional<Launch> _lastLaunch;
    // The chapter whose ending goes on when the player has seen its rewards.
    std::optional<StoryPlace> _waitForChapterEndingRewards;
    // Unset after each match, because the menus begin anew then.
    bool _isReturnFromMatchFlowHandled = false;
};
