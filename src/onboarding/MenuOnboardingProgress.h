#pragma once

#include <array>
#include <functional>
#include <optional>

#include "engine/Event.h"
#include "engine/Singleton.h"
#include "menu/hints/NewPlayer.h"
#include "ui/loading/LoadingScreenRequest.h"

class StateMachine;
struct Campaign;
struct CinematicData;
struct StoryPlace;

// Leads a new player from the first start to the main menu, and greets there.
class MenuOnboardingProgress : public Singleton<MenuOnboardingProgress> {
    DESCRIBED(MenuOnboardingProgress, Component)

public:
    using Flag = NewPlayer::Flag;

    // Raised when the first run is over while the player waits in the main menu.
    Event<> OnMainMenuUnlocked;

    // ---- From the first start to the menu: MenuOnboardingProgressFirstRun.cpp ----

    // Does the first step that is missing; each calls it again when it is through.
    void GoToNextState();
    // Asks for unlocks that the story has earned, but that a closed client or a lost line has prevented. Nobody waits
    // for it.
    void CatchUp();
    // Whether the player has just finished the chapter that unlocks the menu, which leads out of the story.
    bool IsLeadingOn() const;
    void TransitionToIntroCinematic();
    void OnAvatarSelected();

    // ---- The first visit of the menu: MenuOnboardingProgress.cpp ----

    void OnEnterMainMenuState();
    bool TryStartDailyQuestTutorial();

private:
    // ---- MenuOnboardingProgress.cpp ----
    void OnRegistration() override;
    void FirstFrame() override { StartRoutine(ListenForCampaigns()); }
    void Disabled() override { StopAllRoutines(); }
    Routine ListenForCampaigns();
    Routine GreetInMainMenu();
    void ShowWelcomeModal(SceneObject& content);
    Routine ShowQuestsAfterHints();

    // ---- MenuOnboardingProgressFirstRun.cpp ----
    // None unless the content has it and the player owns it.
    static Ptr<Campaign> GetOnboardingCampaign();
    void BeginStep(Routine step) { _step = StartRoutine(std::move(step)); }
    // Every step that waits for the backend ends with this call, which begins the next step.
    void EndStep();
    void ShowLoadingScreen();
    void ShowClearLoadingScreen();
    void GoToState(const std::string& state);
    bool IsInStory() const;
    Routine RequestFlagAndGoOn(Flag flag);
    Routine RefreshCampaignAndGoOn();
    // The first flag that the story has earned and the profile lacks.
    static std::optional<Flag> FindFlagToCatchUp();
    Routine RequestMissingFlags();
    Routine WaitForCampaignDataThenGoToNextState();
    void HandleOnCampaignsRefresh();
    void TryStartFirstMatchFlow();
    void WaitForPrologue(const StoryPlace& prologue, int32_t cinematicId);
    static std::array<Event<>*, 2> MatchLostEvents();
    void HandleMatchLost();
    Routine RetryAfterDialog();
    Routine PlayCinematic(Ptr<CinematicData> cinematic, std::function<void()> onEnded);
    void ShowWelcomePopup();
    void GoToStory();

    Ref<StateMachine> MenuStateMachine;

    std::optional<LoadingScreenRequest> _loadingScreen;
    // Runs while a film plays or the next step waits for the backend. Nobody else can begin a step then.
    RoutineHandle _step;
    RoutineHandle _campaignWait;
    RoutineHandle _catchingUp;
    // The player's progress in the stories has been fetched since the menus began. They begin anew after each match.
    bool _hasFreshCampaignData = false;
    RoutineHandle _greeting;
};
