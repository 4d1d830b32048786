#include <algorithm>
#include <utility>

#include "app/landing/MainMenu.h"
#include "app/landing/MainMenuLandingWin.h"
#include "app/prompts/ServerMessagesHandler.h"
#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "devtools/DebugCheatManager.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "match/session/GameNetworkManager.h"
#include "menu/hints/NewPlayer.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "modes/events/EventsWin.h"
#include "modes/play/PlayFlowWin.h"
#include "modes/ranked/SeasonRolloverState.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/lessons/PackLessons.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/DailyRewardDescription.h"
#include "services/features/progress/DailyRewards.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Quests.h"
#include "services/features/shop/Shop.h"
#include "services/features/shop/ShopCatalog.h"
#include "social/friends/FriendsWin.h"
#include "social/quests/QuestWin.h"
#include "store/rewards/DailyRewardsWin.h"
#include "store/sales/TargetedSaleWin.h"
#include "story/StoryState.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsData.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using Phase = MainMenu::OnEnablePhase;

static MenuOnboardingProgress& Onboarding() {
    return *MenuOnboardingProgress::Instance();
}

// --- The chain ---

void MainMenu::OnEnable_Start() {
    _wasRedirection = false;
    ProcessOnEnable(Phase::_0_Init);
}

void MainMenu::OnOnboardingUnlockMainMenu() {
    _wasRedirection = false;
    ProcessOnEnable(Phase::_2_CheckOnboarding);
}

void MainMenu::Disabled() {
    _visit++;
    _afterTargetedSale = nullptr;
    if (auto cheats = DebugCheatManager::Instance())
        cheats->RemoveCheatCommand(_cheatQuickPlay);
}

void MainMenu::ProcessOnEnable(Phase phase) {
    // By phase.
    static constexpr void (MainMenu::* Checks[])(Action next) = {
        &MainMenu::Init,
        &MainMenu::ShowServerMessages,
        &MainMenu::CheckOnboarding,
        &MainMenu::CheckSeasonRollover,
        &MainMenu::SetMainMenuStyle,
        &MainMenu::CheckShopTutorial,
        &MainMenu::CheckPackOpenTutorial,
        &MainMenu::CheckRewards,
        &MainMenu::TellOnboarding,
        &MainMenu::CheckDailyReward,
        &MainMenu::CheckTargetedSale,
        &MainMenu::CheckQuests,
        &MainMenu::AttemptLastModeRestore,
    };
    static_assert(std::size(Checks) == static_cast<size_t>(Phase::Done));

    Log::Info(Format("MainMenu OnEnable: {0}", phase));
    if (phase == Phase::Done) {
        if (_mainMenuCanvasGroup)
            _mainMenuCanvasGroup->SetInteractable(true);
        return;
    }
    const auto index = static_cast<size_t>(phase);
    (this->*Checks[index])(Bound(this, [this, index, visit = _visit] {
        if (IsStillHere(visit))
            ProcessOnEnable(static_cast<Phase>(index + 1));
    }));
}

void MainMenu::FinishRedirected() {
    _wasRedirection = true;
    OnEnable_EarlyOut();
}

void MainMenu::Redirect(const std::string& state) {
    _wasRedirection = true;
    ChangeState(state);
    OnEnable_EarlyOut();
}

// --- Before the page ---

void MainMenu::Init(Action next) {
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MainMenuState);
    bool comesFromMatch = !_hasReturnFromAnyMatchBeenChecked &&
                          SettingsManager::Instance()->GameCompletionType != SettingsData::EndGameType::None;
    auto overlay = MainMenuOverlayController::Instance();
    if (overlay && !comesFromMatch && !NewPlayer::CheckProgress_IsMainMenuUnlocked())
        overlay->UpdateUi(MainMenuOverlayController::Style::MINIMAL);

    DebugCheatManager& cheats = *DebugCheatManager::Instance();
    cheats.RemoveCheatCommand(_cheatQuickPlay);
    _cheatQuickPlay =
        cheats.AddCheatCommand({.KeyCodes = {Key::LeftControl, Key::G}, .OnCheatChange = &CheatQuickPlay});
    if (_friendsWin)
        _friendsWin->Initialize(FriendsWin::Mode::MainMenu, _playWin, _matchSeekingWin);
    next();
}

void MainMenu::CheatQuickPlay(bool) {
    GameNetworkManager::Instance()->StartSinglePlayerMatch(true, false, false);
}

void MainMenu::ShowServerMessages(Action next) {
    auto handled = [this, next, visit = _visit](const std::string& nextState) {
        ServerMessagesHandler::Instance()->BeginPolling();
        if (nextState.empty() || !IsStillHere(visit))
            return next();
        ChangeState(nextState);
        OnEnable_EarlyOut();
    };
    ServerMessagesHandler::Instance()->HandleServerMessages(Bound(this, handled));
}

void MainMenu::CheckOnboarding(Action next) {
    SettingsManager& settings = *SettingsManager::Instance();
    const bool hasPlayed = settings.GameCompletionType != SettingsData::EndGameType::None;
    if (hasPlayed && !std::exchange(_hasReturnFromAnyMatchBeenChecked, true))
        return Redirect("EndGameState");
    if (!NewPlayer::CheckProgress_IsMainMenuUnlocked()) {
        Onboarding().GoToNextState();
        return FinishRedirected();
    }
    if (AskForCarrierDownload())
        return;
    if (!NewPlayer::CheckProgres_IsShopTutorialComplete() || !NewPlayer::CheckProgres_IsPackOpenTutorialComplete())
        return next();

    if (!NewPlayer::CheckProgress_HasSeenMainMenu())
        _hasReturnFromCampaignMatchBeenChecked = true;
    const int32_t campaignId = settings.LastMatchCampaignDesc.CampaignId;
    if (hasPlayed && campaignId != 0 && !std::exchange(_hasReturnFromCampaignMatchBeenChecked, true)) {
        StoryState::SetSelectedCampaignId(campaignId);
        return Redirect("StoryState");
    }
    if (settings.LastPlayModeTypeWithPlayWinVisible != PlayModeType::Event)
        return next();
    settings.LastPlayModeTypeWithPlayWinVisible = PlayModeType::None;
    EventsWin::AnimateBg = false;
    _wasRedirection = true;
    // Not by SetNavIds: the dialog of a server message still counts as open here, and would have it dropped.
    MainMenuNavManager::Instance()->SetMajorNavigable(NavId::Events, NavId::Events_Overview,
                                                      MainMenuNavData::SlideStyle::None);
    OnEnable_EarlyOut();
}

bool MainMenu::AskForCarrierDownload() const {
    const float megabytes = AssetCatalog::Instance()->GetBackgroundAssetsDownloadSizeInMB();
    const bool isDue = AssetCatalog::PlatformDownloadsBundles() && PlatformUtils::IsUsingCarrierDataNetwork() &&
                       SettingsManager::Instance()->GetSettings()._minimumAssetsInstalled && megabytes > 0;
    if (!isDue && !_debugTestCarrierDownloadPopup)
        return false;
    WinManager::Instance()->Popup()->Show(
        {.TitleText = Localized("carrierData.download.title"),
         .TopBodyText = Localized("carrierData.download.topBody"),
         .BodyText = FormatLocalized(Localized("carrierData.download.body"), static_cast<int>(megabytes)),
         .ImageType = UIPopupWindow::GenericImageType::DownloadRequired,
         .ConfirmBtnText = Localized("carrierData.downloadAccept"),
         .ConfirmCallback = [] {
             SettingsManager::Instance()->SetMinimumAssetsInstalled(false);
             ServicesManager::RebootApplication();
         }});
    return true;
}

void MainMenu::CheckSeasonRollover(Action next) {
    const auto [shouldDoSeasonRollover, shouldEnterState] = SeasonRolloverState::CheckSeasonRolloverStatus();
    if (shouldEnterState)
        return Redirect("SeasonRolloverState");
    if (shouldDoSeasonRollover)
        ServicesManager::Instance()->Profile->DoSeasonRollover([](const auto&) {});
    next();
}

// --- The page ---

std::string MainMenu::GetLandingWinName() {
    return PlatformUtils::IsMobileLayout() ? "MainMenuLandingWin_Mobile" : "MainMenuLandingWin_Desktop";
}

void MainMenu::SetMainMenuStyle(Action next) {
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->UpdateUi(MainMenuOverlayController::Style::FULL);
    auto loaded = [this, next](SceneObject& window) {
        if (!IsActiveAndEnabled() || IsExiting)
            return WinManager::Instance()->DestroyWindow(GetLandingWinName());
        // After a quick return it is the old one, on its way out.
        window.GetComponent<MainMenuNavChangeAnimator>()->DoShow(SlideDirection::NONE);
        ListenTo(*window.GetComponent<MainMenuLandingWin>());
        _mainMenuCanvasGroup = _landingWin->Controls();
        _mainMenuCanvasGroup->SetInteractable(false);
        next();
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.PreloadWin(GetLandingWinName(), Bound(this, loaded)), next);
}

void MainMenu::ListenTo(MainMenuLandingWin& landing) {
    landing.UpdateUi();
    if (std::exchange(_landingWin, &landing) == &landing)
        return;
    landing.OnPlay.Add(this, &MainMenu::HandleOnPlay);
    landing.OnSoloPlay.Add(this, &HandleOnSoloPlay);
    landing.OnVersusPlay.Add(this, &HandleOnVersusPlay);
    landing.OnFeatureArena.Add(this, &MainMenu::HandleOnSoloArena);
    landing.OnFeatureShopFeaturedItems.Add(this, &MainMenu::HandleOnSpecialOffers);
    landing.OnFeatureQuellin.Add(this, &MainMenu::HandleOnQuellinStoryPicked);
    landing.OnFeatureShopItem.Add(this, &MainMenu::HandleOnSpecialOffers);
    landing.OnFeaturePacks.Add(this, &MainMenu::HandleOnPromoPanelPacks);
    landing.OnEventPressed.Add(this, &HandleOnEventsWidget);
    landing.OnEventRewardPressed.Add(this, &HandleOnEventsWidgetReward);
    landing.OnStore.Add(this, [] {
        MainMenuNavManager::Instance()->SetNavIds(NavId::Store, NavId::Invalid, MainMenuNavData::SlideStyle::Normal);
    });
    landing.OnTargetedSaleWinShow.Add(this, &MainMenu::HandleOnTargetedSaleWinShow);
    landing.OnTargetedSaleWinHide.Add(this, &MainMenu::HandleOnTargetedSaleWinHide);
}

// --- What opens over the page ---

void MainMenu::CheckShopTutorial(Action next) {
    if (!NewPlayer::CheckProgres_IsShopTutorialComplete() && PackLessons::Instance()->TryStartShopTutorial())
        return FinishRedirected();
    next();
}

void MainMenu::CheckPackOpenTutorial(Action next) {
    if (!NewPlayer::CheckProgres_IsPackOpenTutorialComplete() && NewPlayer::CheckProgres_IsShopTutorialComplete() &&
        PackLessons::Instance()->TryStartPackOpenTutorial())
        return FinishRedirected();
    next();
}

void MainMenu::CheckRewards(Action next) {
    if (!HasPendingRewards())
        return next();
    auto claim = [this] {
        GoToRewards();
        OnEnable_EarlyOut();
    };
    WinManager::Instance()->Popup()->Show({.TitleText = Localized("brisel.adventure.rewards.title"),
                                           .TopBodyText = Localized("entitlementsAwarded.notification"),
                                           .ImageType = UIPopupWindow::GenericImageType::RewardAvailable,
                                           .ConfirmBtnText = Localized("loginReward.claimButton"),
                                           .ConfirmCallback = Bound(this, claim),
                                           .CancelCallback = next});
}

void MainMenu::TellOnboarding(Action next) {
    Onboarding().OnEnterMainMenuState();
    next();
}

void MainMenu::CheckDailyReward(Action next) {
    Ref<DailyRewards> service = ServicesManager::Instance()->DailyRewards;
    if (!service->IsReady())
        return next();
    if (!NewPlayer::CheckProgress_HasSeenMainMenu())
        return FinishRedirected();

    Action goOn = [service, next] {
        if (service)
            service->ClearRewardDescriptions();
        next();
    };
    const auto& days = service->RewardDescriptions();
    if (std::ranges::all_of(days, &DailyRewardDescription::delivered) ||
        std::ranges::any_of(days, &DailyRewardDescription::deliveredToday))
        return goOn();
    auto claim = [goOn](SceneObject& window) {
        auto calendar = window.GetComponent<DailyRewardsWin>();
        calendar->OnRewardClaimed = goOn;
        calendar->ClaimReward();
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.ShowWindow("DailyRewardsWin", claim, false, true), goOn);
}

void MainMenu::CheckTargetedSale(Action next) {
    HandleOnTargetedSaleWinShow();
    _afterTargetedSale = std::move(next);
    ShowTargetedSaleWin(Bound(this, &MainMenu::HandleOnTargetedSaleWinHide));
}

void MainMenu::ShowTargetedSaleWin(Action onComplete) {
    ServicesManager& services = *ServicesManager::Instance();
    const Ptr<ShopCatalog>& catalog = services.Shop->ChannelCatalog();
    Ptr<TargetedSale> sale = catalog ? catalog->activeTargetedSale : nullptr;
    if (sale && !sale->isSeen && sale->showPopupOnSeen &&
        services.Profile->HasOnboardingProgress(Profile::OnboardingProgressType::IsShopTutorialComplete))
        WinManager::Instance()->WhenMissing(TargetedSaleWin::Create(sale, onComplete), onComplete);
    else if (onComplete)
        onComplete();
}

void MainMenu::HandleOnTargetedSaleWinShow() {
    if (!IsActiveAndEnabled() || _targetedSaleWatch.IsRunning())
        return;
    _saleLights.emplace();
    _targetedSaleWatch = StartRoutine(WatchTargetedSaleWin());
}

// Escape and a purchase destroy the window, which then reports nothing.
Routine MainMenu::WatchTargetedSaleWin() {
    auto isOpen = [] { return WinManager::Instance()->IsWindowVisible("TargetedSaleWin"); };
    co_await WaitUntil(isOpen);
    co_await WaitUntil([isOpen] { return !isOpen(); });
    HandleOnTargetedSaleWinHide();
}

void MainMenu::HandleOnTargetedSaleWinHide() {
    if (!_targetedSaleWatch.IsRunning())
        return;
    _targetedSaleWatch.Stop();
    _saleLights.reset();
    if (Action next = std::exchange(_afterTargetedSale, nullptr))
        next();
}

void MainMenu::CheckQuests(Action next) {
    _userOpenedQuestWin = false;
    ShowQuestWin(false, std::move(next));
}

void MainMenu::ShowQuestWin(bool expandLastQuest, Action onComplete) {
    const Quests& quests = *ServicesManager::Instance()->Quests;
    const bool hasList =
        quests.GetResponseStatus() == Quests::ResponseStatus::Succeeded || !quests.QuestDescriptions().empty();
    if (!hasList)
        Log::Warning("MainMenu.ShowQuestWin() can't show quests because QuestDescriptions is null");

    bool showQuestProgress = false;
    int32_t expandedQuestId = 0;
    for (const auto& quest : quests.QuestDescriptions()) {
        if (quest->questType == "Title")
            continue;
        showQuestProgress |= QuestWin::HasUnseenProgress(*quest);
        expandedQuestId = quest->typeNameHash;
    }
    bool& hasShownQuests = SettingsManager::Instance()->HasShownQuests;
    if (!hasList || (hasShownQuests && !showQuestProgress)) {
        if (onComplete)
            onComplete();
        return;
    }

    hasShownQuests = true;
    auto fill = [=](SceneObject& window) {
        using enum QuestWin::QuestDisplayMode;
        auto questWin = window.GetComponent<QuestWin>();
        questWin->SetQuestDisplayMode(showQuestProgress ? OnlyQuestsThatHaveChanged : AllQuests);
        if (expandLastQuest)
            questWin->AddNewQuestHash(expandedQuestId);
        questWin->SetOnComplete(onComplete);
        questWin->UpdateUi();
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.ShowWindow("QuestWin", fill), onComplete);
}

void MainMenu::AttemptLastModeRestore(Action next) {
    const SettingsManager& settings = *SettingsManager::Instance();
    switch (settings.LastPlayModeTypeWithPlayWinVisible) {
        case PlayModeType::RankedPlay:
            HandleOnRankedPlay();
            break;
        case PlayModeType::CasualPlay:
            HandleOnCasualPlayPressed();
            break;
        case PlayModeType::Challenge:
            if (_friendsWin)
                _friendsWin->ReEnterChallengePlayWin();
            break;
        case PlayModeType::Practice:
            HandleOnPracticeDifficultySelected(settings.GetSettings()._practiceMode);
            break;
        default:
            if (std::exchange(_showPlayFlowVsOnEnable, false))
                ShowPlayFlowWin(&PlayFlowWin::ShowVersusModeSelect, true);
    }
    next();
}
