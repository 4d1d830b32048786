#pragma once

#include <functional>
#include <optional>

#include "config/modes/Doinkers.h"
#include "engine/Singleton.h"
#include "onboarding/menu/TutorialProgress.h"
#include "services/features/progress/Profile.h"
#include "ui/loading/LoadingScreenRequest.h"

class MainMenuLandingWin;
class MenuOnboardingDoinkerManager;
class PlayWin;
class StateMachine;
struct Campaign;
struct CinematicData;

// Leads a new player to the main menu, and through it. All that lasts are the flags of the profile. Screens call the
// hooks at the telling moments; each hook knows by itself whether it is due.
class MenuOnboardingProgress : public Singleton<MenuOnboardingProgress> {
    DESCRIBED(MenuOnboardingProgress, Component)

public:
    using Flag = Profile::OnboardingProgressType;
    // What a hint points at.
    using Target = Ref<::Transform>;

    static constexpr const char* ShopIndividualPackItemKey_ = "packs_core_1";

    static int32_t GetOnboardingCampaignId() { return 838862610; }

    // ---- False while there is no profile ----

    bool CheckProgress_IsMainMenuUnlocked() const { return Has(Flag::HasUnlockedMenu); }
    bool CheckProgress_HasSeenMainMenu() const { return Has(Flag::HasSeenMainMenu); }
    bool CheckProgress_HasSelectedAvatar() const { return Has(Flag::HasSelectedAvatar); }
    bool CheckProgres_IsShopTutorialComplete() const { return Has(Flag::IsShopTutorialComplete); }
    bool CheckProgres_IsPackOpenTutorialComplete() const { return Has(Flag::IsPackOpenTutorialComplete); }
    bool CheckProgress_IsDeckBuilderNoviceComplete() const { return Has(Flag::IsDeckBuilderNoviceTutorialComplete); }
    bool CheckProgress_IsDeckBuilderAdvancedComplete() const {
        return Has(Flag::IsDeckBuilderAdvancedTutorialComplete);
    }
    bool IsOnboardingComplete() const;
    bool HasAnyVisibleDoinkers() const;

    // ---- From the first start to the menu: menu/FirstRun.cpp ----

    // Does the first step that is missing; each calls it again when it is through.
    void GoToNextState();
    void TransitionToIntroCinematic();
    void OnAvatarSelected();

    // ---- The first visit of the menu: MenuOnboardingProgress.cpp ----

    void OnEnterMainMenuState();
    bool TryStartDailyQuestTutorial();

    // ---- Buying a pack and opening it: menu/PackTutorials.cpp ----

    bool CanStartShopTutorial(bool showLogs) const;
    bool TryStartShopTutorial();
    void OnEnterShopState(Ref<SceneObject> storeWin);
    void OnShopPackOptionsShown(Target item);
    void OnShopIndividualPackPurchaseShown(Target goldPurchaseButton);
    void OnShopIndividualPackPurchaseBtnPressed();
    // Only after a purchase that succeeded.
    void OnShopPackPurchaseComplete();

    bool TryStartPackOpenTutorial();
    void OnEnterPackOpenState();
    void OnUnopenedPackShown(Target pack);
    void OnUnopenedPackGrabbed(Target dropTarget);
    void OnPackOpened();
    void OnPackRevealed();

    // ---- Changing a deck and building one: menu/DeckTutorials.cpp ----

    bool CheckProgress_IsAnyDeckBuilderTutorialActive() const;
    void OnCollectionShown(Target deckTile);
    void OnDeckEditorActivated();
    void OnDeckEditorNewDeck();
    void OnDeckEditorCardAdded(bool isTriColorCard);
    void OnDeckEditorFirstCardAdded();
    void OnDeckEditorSecondCardAdded();
    void OnDeckEditorThirdCardAdded();
    void OnDeckEditorCardCountMeetsMinimumRequirement(Target deckViewButton, Target doneButton);
    void OnDeckEditorCardRemoved(Target doneButton);
    void OnDeckEditorFinished();
    void OnDeckEditorCancelled() { ResetUnfinishedDeckBuilderTutorials(); }
    void OnSoulSummonShown();
    void OnSoulSightViewShown(Target trapAllExtrasButton);

    // ---- Hints that come once: menu/SingleHints.cpp ----

    void OnEnterSoloArenaState();
    void OnSoloArenaClassSelect();
    void OnSoloArenaDraftFirstPick();
    void OnSoloArenaDraftSecondPick();
    void OnSoloArenaDraftPrizePick();
    void OnSoloArenaPlayScreenFromNothing();
    void OnSoloArenaPlayScreenFromWin();
    void OnSoloArenaPlayScreenFromLoss();
    void OnSoloArenaComplete();
    void OnEnterPlayerProfileState(Target titlesTab);
    void OnRewardSoulGemShown();
    void OnRewardTicketShown();
    void OnStoryPickerWinShown(Target storyButton);
    void OnStoryPickerWinHidden();
    void OnRankedResultWinShown(bool canLoseStars, bool isTopTier, bool hasBonus, bool isSerpent);

    static bool IsNPEQuest(int32_t questHash);
    bool HasSeenAllOnboardingQuests() const;
    // 0 for none.
    int32_t GetNewQuestToShow() const;
    void OnNewQuestSeen(int32_t questId);

private:
    using HintEvent = DoinkerClientEventType;
    using TargetType = DoinkerArrowTargetType;
    using Anchor = std::pair<TargetType, Target>;

    // ---- MenuOnboardingProgress.cpp ----
    static bool Has(Flag flag);
    // A refused flag only brings its hint back another time.
    static void Request(Flag flag);
    void Raise(HintEvent event, std::initializer_list<Anchor> anchors = {});
    // True when the flag was not set.
    bool RaiseOnce(Flag flag, HintEvent event, std::initializer_list<Anchor> anchors = {});
    // For targets that slide into place.
    Routine RaiseWhenAtRest(HintEvent event, Anchor anchor);

    void OnRegistration() override;
    void FirstFrame() override { StartRoutine(SetUpTutorials()); }
    void Disabled() override { StopAllRoutines(); }
    Routine SetUpTutorials();
    void HandleOnStateEntered(SceneObject& state);
    void HandleOnStateExited(SceneObject& state);
    bool IsInMainMenu() const;
    bool IsInStory() const;
    void ShowChapterRewards();
    // At once when the main menu has loaded its page.
    Routine WithLandingWin(std::function<void(MainMenuLandingWin&)> action);
    Routine GreetInMainMenu();
    void ShowWelcomeModal(SceneObject& content, const MainMenuLandingWin& landing);
    Routine ShowQuestsAfterHints();

    // ---- menu/HintRules.cpp: those of the tutorials that the player has yet to see ----
    static std::vector<Ptr<DoinkerClientEventData>> PopulateDoinkerEvents();

    // ---- menu/FirstRun.cpp ----
    // None unless the content has it and the player owns it.
    static Ptr<Campaign> GetOnboardingCampaign();
    void ShowLoadingScreen();
    void GoToState(const std::string& state);
    Routine RequestFlagAndGoOn(Flag flag);
    Routine RefreshCampaignAndGoOn();
    // The first flag that the story has earned and the profile lacks.
    static std::optional<Flag> FindFlagToCatchUp();
    Routine WaitForCampaignDataThenGoToNextState();
    void HandleOnCampaignsRefresh();
    void TryStartFirstMatchFlow();
    Routine RetryAfterDialog();
    Routine PlayCinematic(Ptr<CinematicData> cinematic, std::function<void()> onEnded);
    void ShowWelcomePopup();
    void GoToStory();

    // ---- menu/PackTutorials.cpp ----
    void OnPurchasePickerOpen();
    void OnPurchasePickerClose();
    void LeaveShopTutorial();
    bool IsPackOpenTutorialDue() const;

    // ---- menu/DeckTutorials.cpp ----
    void ResetUnfinishedDeckBuilderTutorials();

    // ---- menu/SingleHints.cpp ----
    void RaiseInArena(Flag flag, HintEvent event);

    Ref<StateMachine> MenuStateMachine;

    Ref<MenuOnboardingDoinkerManager> _doinkerManager;
    ShopTutorialProgress _shopTutorialProgress;
    PackOpenTutorialProgress _packOpenTutorialProgress;
    DeckBuilderNoviceTutorialProgress _deckBuilderNoviceTutorialProgress;
    DeckBuilderAdvancedTutorialProgress _deckBuilderAdvancedTutorialProgress;

    Ref<PlayWin> _playWin;
    std::optional<LoadingScreenRequest> _loadingScreen;
    // While the next step waits for the backend.
    RoutineHandle _step;
    RoutineHandle _campaignWait;
    // Once in each life of the menus, which begins anew after every match.
    bool _hasFreshCampaignData = false;
    RoutineHandle _greeting;
    RoutineHandle _targetWait;
    EventToken _onPurchasePickerOpen = 0;
    EventToken _onPurchasePickerClose = 0;
};
