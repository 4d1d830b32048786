#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/prompts/AccountRegistrationPrompts.h"
#include "menu/State.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/world/MenuWorld.h"
#include "onboarding/GlossaryController.h"
#include "services/features/matches/ArenaType.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/options/OptionsController.h"
#include "ui/settings/LastMatch.h"
#include "ui/settings/SettingsData.h"
#include "ui/windows/UiInputController.h"

class CanvasGroup;
class FriendsWin;
class MainMenuLandingWin;
class MatchSeekingWin;
class PlayFlowWin;
class PlayWin;
struct StoreOpenRequest;

// The hub of the menus: checks what is due whenever the player arrives, and knows where each button leads. It goes on
// listening while other states are current, but can start no routine then.
class MainMenu : public State, public UiInputController::EscHandler {
    DESCRIBED(MainMenu, State)

public:
    using Action = std::function<void()>;
    using NavId = MainMenuNavData::Id;

    NESTED_ENUM(OnEnablePhase, int32_t, _0_Init, _1_ServerMessages, _2_CheckOnboarding, _3_CheckSeasonRollover,
                _4_SetMainMenuStyle, _5_CheckShopTutorial, _6_CheckPackOpenTutorial, _7_Rewards,
                _8_OnboardingOnEnterMainMenu, _9_CheckDailyQuests, _10_ShowTargetedSaleWin, _11_ShowQuestWin,
                _12_AttemptLastModeRestore, Done);

    // ---- What all states share: MainMenu.cpp ----

    // The one for this layout; the other one goes at the first call.
    Ref<PlayWin> GetPlayWin();
    Ref<FriendsWin> GetFriendsWin();
    bool IsFriendsWinOpen() const;
    void HandleOnHelp();
    // True, after telling so, when the client runs as a demonstration.
    static bool RefusesInDemo();
    ScreenLook Look() const override;
    Routine StartExiting(std::string nextState) override;
    bool LeavesWithoutBlack() const override { return _wasRedirection; }

    // ---- What is due when the player arrives: EntryChecks.cpp ----

    void OnEnable_Start();
    void OnOnboardingUnlockMainMenu();
    static std::string GetLandingWinName();
    // Shows nothing when the player knows all of it. `onComplete` may be empty, and runs either way.
    static void ShowQuestWin(bool expandLastQuest, Action onComplete);
    void ShowTargetedSaleWin(Action onComplete);

    // ---- Back, tabs and options: BackAndTabs.cpp ----

    bool HandleEscape() override { return HandleOnBackInternal(true); }
    bool IsStateRootNav(const std::string& stateName) const;
    // The major and the minor one to go back to.
    std::pair<NavId, NavId> GetNavIdsFromState(const std::string& stateName) const;

    // ---- Ways to play: PlayRoutes.cpp, StoryRoutes.cpp ----

    void HandleOnPracticeDifficultySelected(SettingsData::PracticeMode difficulty);
    void HandleOnRankedPlay();
    void HandleOnCasualPlayPressed();
    void HandleOnSoloArena();
    void HandleOnVsArena();
    void HandleOnArena();
    void HandleOnStoryPicked(int32_t storyCampaignId) { HandleOnStoryPickedInternal(storyCampaignId, false); }
    void HandleOnPuzzlePicked(int32_t campaignId, int32_t actId);
    // True once at most: asking counts as having been warned.
    static bool ShouldShowVersusWarning();
    static void ShowVersusWarning(Action onLetsGo);
    static void TriggerSeasonRollover(State& currentState);

    // ---- Store, collection and friends: StoreRoutes.cpp ----

    void HandleOnPackOpen();
    void HandleOnDeck();
    void HandleOnQuests();
    void HandleOnDeals();
    static void ShowDemoModePopup();
    static void ShowSocialComingSoonPopup();
    void CheatForceBundleLoad(bool toggle);

private:
    // ---- MainMenu.cpp ----
    void Created() override;
    void ListenToWindows();
    void ListenToOverlay();
    void HandleOnStateEntered(SceneObject& state);
    void HandleOnSubStateEntered();
    void HandleOnStateExited();
    void ReportPresence();
    void UpdateLandingWin();
    // Empty between two states.
    std::string CurrentStateName() const;
    // Only while this is the current state.
    void SetOwnSubState(const std::string& subState);

    // ---- EntryChecks.cpp: `next` goes on with the following phase, unless the state has been left meanwhile ----
    void Enabled() override { OnEnable_Start(); }
    void Disabled() override;
    void ProcessOnEnable(OnEnablePhase phase);
    void OnEnable_EarlyOut() { ProcessOnEnable(OnEnablePhase::Done); }
    void FinishRedirected();
    void Redirect(const std::string& state);
    bool IsStillHere(int visit) const { return visit == _visit && IsActiveAndEnabled(); }
    void Init(Action next);
    void ShowServerMessages(Action next);
    void CheckOnboarding(Action next);
    bool AskForCarrierDownload() const;
    void CheckSeasonRollover(Action next);
    void SetMainMenuStyle(Action next);
    void ListenTo(MainMenuLandingWin& landing);
    void CheckShopTutorial(Action next);
    void CheckPackOpenTutorial(Action next);
    void CheckRewards(Action next);
    void TellOnboarding(Action next);
    void CheckDailyReward(Action next);
    void CheckTargetedSale(Action next);
    void CheckQuests(Action next);
    void AttemptLastModeRestore(Action next);
    void HandleOnTargetedSaleWinShow();
    void HandleOnTargetedSaleWinHide();
    Routine WatchTargetedSaleWin();
    static void CheatQuickPlay(bool toggle);

    // ---- BackAndTabs.cpp ----
    void ListenToNavigation();
    bool HandleOnBackInternal(bool goToNewState);
    void FollowStateWithNavigation(const std::string& stateName);
    void HandleOnMainMenuNavEnterMajor(NavId navId);
    void HandleOnMainMenuNavExitMajor(NavId navId);
    void HandleOnOptions();
    bool TryShowArenaOptions(ArenaType arenaType);
    void HandleOnOptionsFromUiInputController();
    void HandleOnOptionsFromUiInputControllerGamepad();
    bool CloseWhatIsOpen();
    void HandleOnArenaResign(bool success);

    // ---- PlayRoutes.cpp ----
    using PlayFlowAction = std::function<void(PlayFlowWin& window)>;
    void ShowPlayFlowWin(PlayFlowAction onComplete, bool blackoutTransition);
    void ListenTo(PlayFlowWin& window);
    static void HidePlayFlowWin();
    void HandleOnPlay();
    static void HandleOnSoloPlay();
    static void HandleOnVersusPlay();
    static void HandleOnEventsWidget();
    static void HandleOnEventsWidgetReward();
    void HandleOnPlayModeSelectCancel();
    void HandleOnQuickPlay();
    void OpenPlayWin(PlayModeType mode);
    void OpenVersusPlayWin(PlayModeType mode);
    void EnterArena(const std::string& state, bool isUnlocked, const char* lockedKey);
    void HandleOnDeckFromPlayWin();
    void HandleOnMatchSeek(MatchType matchType, MatchMode matchMode, const std::string& friendOuid);
    Routine WatchMatchSeek();
    void HandleOnMatchSeekCancel() { SetOwnSubState(""); }
    void HandleOnPlayWinBack();
    void HandleOnPlayWinClosed(bool isClosedToEnterDeckEditorState);
    void HandleOnOverlayQuestListEntry(int32_t questHash, const std::function<void(bool)>& callback);
    void GoToCasualPlay();

    // ---- StoryRoutes.cpp ----
    void HandleOnStoryPickedInternal(int32_t storyCampaignId, bool fromPromoPanel);
    void HandleOnQuellinStoryPicked();
    void ContinueCampaign(int32_t campaignId, int32_t actId);
    void FallBackToModeSelect(const std::string& warning);
    bool MayShowPickerAgain(const char* handler, const char* picker);
    void OnStoryPurchasePickerClose();
    void OnPuzzlePurchasePickerClose();

    // ---- StoreRoutes.cpp ----
    using RegistrationPromptType = AccountRegistrationPrompts::RegistrationPromptType;
    void HandleNavigationWithRegistrationPrompt(RegistrationPromptType registrationType, Action onAlreadyRegistered,
                                                Action onSignUpLater);
    void HandleOnSignUpNowPressed();
    void StartTransitionToStore(const Action& onComplete);
    void HandleOnStore();
    void OpenPurchasePicker(const StoreOpenRequest& request, void (MainMenu::*onClose)());
    void OnPurchasePickerClose();
    void HandleOnPromoPanelPacks();
    void HandleOnSpecialOffers(const std::string& itemKey);
    void HandleOnTickets();
    void HandleOnPurchaseSuccess();
    static bool HasPendingRewards();
    void GoToRewards();
    void HandleOnFriends();

    Ref<PlayWin> _playWinDesktop;
    Ref<PlayWin> _playWinMobile;
    Ref<MatchSeekingWin> _matchSeekingWin;
    Ref<AccountRegistrationPrompts> _accountRegistrationPrompts;
    Ref<FriendsWin> _friendsWinDesktop;
    Ref<FriendsWin> _friendsWinMobile;
    bool _debugTestCarrierDownloadPopup = false;

    Ref<PlayWin> _playWin;
    Ref<FriendsWin> _friendsWin;
    OptionsController _optionsController;
    GlossaryController _glossaryController;
    // For the cards of the glossary, and of a personal offer.
    std::optional<MenuWorld::Lit> _glossaryLights;
    std::optional<MenuWorld::Lit> _saleLights;

    // Grows whenever the state is left.
    int _visit = 0;
    // Once for each return from a match: the scene, and this object with it, is new then.
    bool _hasReturnFromAnyMatchBeenChecked = false;
    bool _hasReturnFromCampaignMatchBeenChecked = false;
    // The checks have led elsewhere, so there is nothing to fade.
    bool _wasRedirection = false;
    bool _showPlayFlowVsOnEnable = false;
    Ref<MainMenuLandingWin> _landingWin;
    Ref<CanvasGroup> _mainMenuCanvasGroup;
    int32_t _cheatQuickPlay = 0;
    RoutineHandle _targetedSaleWatch;
    Action _afterTargetedSale;

    bool _userOpenedQuestWin = false;
    Action _onAccountRegistrationCancelled;
    EventToken _onPurchasePickerClose = 0;
};
