/*
 * Runs a fixed chain of checks when the main menu is entered, and unlocks the landing page after
 * the last one. Each check gets an action named next and either calls it, now or later, or ends
 * the chain by leading the player elsewhere. The checks before SetMainMenuStyle run without the
 * page; those after it open things on top of it. The visit number and the current phase together
 * keep late or repeated answers from moving the chain.
 */
#include "app/landing/EntryChecks.h"

#include <algorithm>
#include <utility>

#include "app/landing/MainMenu.h"
#include "app/prompts/ServerMessagesHandler.h"
#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "match/session/GameNetworkManager.h"
#include "menu/hints/NewPlayer.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "modes/events/EventsState.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/PlayWindows.h"
#include "modes/ranked/SeasonRolloverState.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/lessons/PackLessons.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/DailyRewardDescription.h"
#include "services/features/progress/DailyRewards.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "services/features/shop/Shop.h"
#include "services/features/shop/ShopCatalog.h"
#include "social/friends/FriendsWin.h"
#include "social/quests/QuestWin.h"
#include "store/rewards/DailyRewardsWin.h"
#include "store/sales/TargetedSaleWin.h"
#include "store/shop/ShopRoutes.h"
#include "story/StoryState.h"
#include "ui/PlatformUtils.h"
#include "ui/input/DebugCheatManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsData.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using Phase = EntryChecks::OnEnablePhase;

static MenuOnboardingProgress& Onboarding() {
    return *MenuOnboardingProgress::Instance();
}

static bool HasPlayed() {
    return SettingsManager::Instance()->GameCompletionType != SettingsData::EndGameType::None;
}

DESCRIBE(EntryChecks, _debugTestCarrierDownloadPopup);

void EntryChecks::Created() {
    _menu = GetComponent<MainMenu>();
}

// --- The chain ---

void EntryChecks::OnEnable_Start() {
    _wasRedirection = false;
    ProcessOnEnable(Phase::_0_Init);
}

// Takes the chain up again at the check that ended it while the menu was locked. Init and the
// server messages are not repeated.
void EntryChecks::OnOnboardingUnlockMainMenu() {
    _wasRedirection = false;
    ProcessOnEnable(Phase::_2_CheckOnboarding);
}

void EntryChecks::Disabled() {
    // Makes every next handed out during this visit stale, even if the player comes back before
    // its answer arrives.
    _visit++;
    if (auto cheats = DebugCheatManager::Instance())
        cheats->RemoveCheatCommand(_cheatQuickPlay);
}

void EntryChecks::ProcessOnEnable(Phase phase) {
    Log::Info(Format("MainMenu OnEnable: {0}", phase));
    // Set before the check runs, since the check may call next at once and next compares against
    // it.
    _phase = phase;
    if (phase == Phase::Done)
        return _menu->UnlockLandingPage();
    // The index is the phase.
    static constexpr void (EntryChecks::* Checks[])(Action next) = {
        &EntryChecks::Init,
        &EntryChecks::ShowServerMessages,
        &EntryChecks::CheckOnboarding,
        &EntryChecks::CheckSeasonRollover,
        &EntryChecks::SetMainMenuStyle,
        &EntryChecks::CheckShopTutorial,
        &EntryChecks::CheckPackOpenTutorial,
        &EntryChecks::CheckRewards,
        &EntryChecks::TellOnboarding,
        &EntryChecks::CheckDailyReward,
        &EntryChecks::CheckTargetedSale,
        &EntryChecks::CheckQuests,
        &EntryChecks::AttemptLastModeRestore,
    };
    // Catches a phase that was added without its check. It cannot catch two checks in the wrong
    // order.
    static_assert(std::size(Checks) == static_cast<size_t>(Phase::Done));

    const auto index = static_cast<size_t>(phase);
    // Works once per phase. The next of phase 3, say, moves the chain to 4; if it is called again,
    // it finds 4 instead of 3 and does nothing.
    const Action next = Bound(this, [this, index, visit = _visit] {
        if (IsStillHere(visit) && _phase == static_cast<Phase>(index))
            ProcessOnEnable(static_cast<Phase>(index + 1));
    });
    // Stays true if the check is broken off by an exception. If that check had already called
    // next, the phase has moved on and the second call below has no effect.
    bool hasFailed = true;
    Guarded(Name(), [&] {
        (this->*Checks[index])(next);
        hasFailed = false;
    });
    // Goes on after a failed check, because the page takes presses only after the last one.
    if (hasFailed)
        next();
}

// The number catches a player who left and came back, and IsCurrent one who has gone to another
// state while this component is not yet disabled.
bool EntryChecks::IsStillHere(int visit) const {
    return visit == _visit && _menu->IsCurrent();
}

// For a check that has already started something else. As next is not called, the chain stops here
// and the page is not unlocked by it.
void EntryChecks::FinishRedirected() {
    _wasRedirection = true;
    OnEnable_EarlyOut();
}

void EntryChecks::Redirect(const std::string& state, const std::string& subState) {
    _wasRedirection = true;
    _menu->ChangeState({state, subState});
    OnEnable_EarlyOut();
}

// --- Before the page ---

void EntryChecks::Init(Action next) {
    // Only reads the flag. CheckOnboarding sets it later and still has to find it unset to show
    // the end of the match.
    const bool comesFromMatch = HasPlayed() && !_hasReturnFromAnyMatchBeenChecked;
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MainMenuState);
    auto overlay = MainMenuOverlayController::Instance();
    if (overlay && !comesFromMatch && !NewPlayer::CheckProgress_IsMainMenuUnlocked())
        overlay->UpdateUi(MainMenuOverlayController::Style::MINIMAL);

    DebugCheatManager& cheats = *DebugCheatManager::Instance();
    // Init runs on each visit, so the old command goes first and is not registered twice.
    cheats.RemoveCheatCommand(_cheatQuickPlay);
    _cheatQuickPlay =
        cheats.AddCheatCommand({.KeyCodes = {Key::LeftControl, Key::G}, .OnCheatChange = &CheatQuickPlay});
    _menu->GetFriendsWin()->Initialize(FriendsWin::Mode::MainMenu);
    next();
}

void EntryChecks::CheatQuickPlay(bool) {
    GameNetworkManager::Instance()->StartSinglePlayerMatch({.SkipIntro = true});
}

static Routine ForceBundleLoad() {
    co_await AssetCatalog::Instance()->WaitOnBackgroundDownload();
    Log::Info("FORCE BUNDLE DOWNLOAD COMPLETE");
}

void EntryChecks::CheatForceBundleLoad(bool) {
    StartRoutine(ForceBundleLoad());
}

void EntryChecks::ShowServerMessages(Action next) {
    auto handled = [this, next, visit = _visit](const StateInfo& nextState) {
        // Polling starts only now, so new messages do not mix with those being handled, and it
        // starts even if the player has left meanwhile. The next below is harmless then, because
        // it checks the visit itself.
        ServerMessagesHandler::Instance()->BeginPolling();
        if (nextState.stateName.empty() || !IsStillHere(visit))
            return next();
        _menu->ChangeState(nextState);
        OnEnable_EarlyOut();
    };
    ServerMessagesHandler::Instance()->HandleServerMessages(Bound(this, handled));
}

void EntryChecks::CheckOnboarding(Action next) {
    // The exchange is reached only after a match. The first pass finds false, sets true and goes
    // to the end screen; when the player returns from there, it finds true and the chain goes on.
    if (HasPlayed() && !std::exchange(_hasReturnFromAnyMatchBeenChecked, true))
        return Redirect("EndGameState");
    if (!NewPlayer::CheckProgress_IsMainMenuUnlocked()) {
        Onboarding().GoToNextState();
        return FinishRedirected();
    }
    Onboarding().CatchUp();
    // The chain is left hanging on purpose: the only way on from this dialog restarts the
    // application.
    if (AskForCarrierDownload())
        return;
    // The lessons on the shop and the packs come later in the chain. A redirect from here would
    // skip them, so the return to a story or event waits until both are done.
    const bool knowsPacks =
        NewPlayer::CheckProgres_IsShopTutorialComplete() && NewPlayer::CheckProgres_IsPackOpenTutorialComplete();
    if (!knowsPacks || !TryReturnToStoryOrEvent())
        next();
}

bool EntryChecks::TryReturnToStoryOrEvent() {
    SettingsManager& settings = *SettingsManager::Instance();
    // Whoever has never seen the menu stays there, and is not led back to the story.
    if (!NewPlayer::CheckProgress_HasSeenMainMenu())
        _hasReturnFromCampaignMatchBeenChecked = true;
    const int32_t campaignId = settings.LastMatchCampaignDesc.CampaignId;
    // The order matters: the flag is used up only by a real campaign match. With an id of 0 the
    // exchange is not reached, and a later story match can still lead back.
    if (HasPlayed() && campaignId != 0 && !std::exchange(_hasReturnFromCampaignMatchBeenChecked, true)) {
        StoryState::SetSelectedCampaignId(campaignId);
        Redirect("StoryState");
        return true;
    }
    if (!PlayWindows::TakeLeftOpen(PlayModeType::Event))
        return false;
    Redirect("EventsState", EventsState::AfterMatchSubState);
    return true;
}

bool EntryChecks::AskForCarrierDownload() const {
    const float megabytes = AssetCatalog::Instance()->GetBackgroundAssetsDownloadSizeInMB();
    const bool isDue = AssetCatalog::PlatformDownloadsBundles() && PlatformUtils::IsUsingCarrierDataNetwork() &&
                       SettingsManager::Instance()->GetSettings()._minimumAssetsInstalled && megabytes > 0;
    // The debug switch shows the dialog whatever the conditions are, so the size may be 0 then.
    if (!isDue && !_debugTestCarrierDownloadPopup)
        return false;
    // The size is cut to whole megabytes, so 12.9 is shown as 12.
    Notices::Insist({.TitleText = Localized("carrierData.download.title"),
                     .TopBodyText = Localized("carrierData.download.topBody"),
                     .BodyText = Localized("carrierData.download.body", static_cast<int>(megabytes)),
                     .ImageType = UIPopupWindow::GenericImageType::DownloadRequired,
                     .ConfirmBtnText = Localized("carrierData.downloadAccept"),
                     .ConfirmCallback = [] {
                         // Clears the setting that isDue requires. It has to happen before the
                         // restart, or the same question would come up again.
                         SettingsManager::Instance()->SetMinimumAssetsInstalled(false);
                         ServicesManager::RebootApplication();
                     }});
    return true;
}

void EntryChecks::CheckSeasonRollover(Action next) {
    const auto [shouldDoSeasonRollover, shouldEnterState] = SeasonRolloverState::CheckSeasonRolloverStatus();
    // A rollover with something to show takes the player away. One without is only sent off, and
    // the chain goes on without its answer.
    if (shouldEnterState)
        return Redirect("SeasonRolloverState");
    // Nothing of it is shown, so the player doesn't wait for it.
    if (shouldDoSeasonRollover)
        Services().Profile->DoSeasonRollover([](const auto&) {});
    next();
}

// --- The page ---

void EntryChecks::SetMainMenuStyle(Action next) {
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->UpdateUi(MainMenuOverlayController::Style::FULL);
    // The page gets next and calls it when it is ready, so nothing opens over a page that is not
    // there yet.
    _menu->ShowLandingPage(std::move(next));
}

// --- What opens over the page ---

void EntryChecks::CheckShopTutorial(Action next) {
    if (!NewPlayer::CheckProgres_IsShopTutorialComplete() && PackLessons::Instance()->TryStartShopTutorial())
        return FinishRedirected();
    next();
}

void EntryChecks::CheckPackOpenTutorial(Action next) {
    // TryStartPackOpenTutorial starts the lesson when it can, so it stands last and is tried only
    // once the shop lesson is complete. If it cannot start, the chain simply goes on.
    if (!NewPlayer::CheckProgres_IsPackOpenTutorialComplete() && NewPlayer::CheckProgres_IsShopTutorialComplete() &&
        PackLessons::Instance()->TryStartPackOpenTutorial())
        return FinishRedirected();
    next();
}

void EntryChecks::CheckRewards(Action next) {
    // The result of a match hands over its rewards, but whoever has closed the game before never sees it. The rewards
    // of a story are shown there. Nobody has pressed anything for it; the next match claims them, too, and tells of a
    // failure.
    const Ref<Rewards> rewards = Services().Rewards;
    // A single campaign reward holds back all the others: with three ordinary rewards and one from
    // a story, none is accepted here.
    if (std::ranges::count(rewards->RewardDescriptions(), RewardSource::Campaign, &RewardDescription::source) == 0)
        rewards->AcceptAllNoneContainerRewards([] {}, {.TellsOfFailure = false});
    if (!ShopRoutes::HasPendingRewards())
        return next();
    auto claim = [this] {
        ShopRoutes::GoToRewards();
        OnEnable_EarlyOut();
    };
    // Claiming leaves for the rewards and ends the chain, while cancelling continues it.
    Notices::Insist({.TitleText = Localized("brisel.adventure.rewards.title"),
                     .TopBodyText = Localized("entitlementsAwarded.notification"),
                     .ImageType = UIPopupWindow::GenericImageType::RewardAvailable,
                     .ConfirmBtnText = Localized("loginReward.claimButton"),
                     .ConfirmCallback = Bound(this, claim),
                     .CancelCallback = next});
}

void EntryChecks::TellOnboarding(Action next) {
    Onboarding().OnEnterMainMenuState();
    next();
}

void EntryChecks::CheckDailyReward(Action next) {
    Ref<DailyRewards> service = Services().DailyRewards;
    if (!service->IsReady())
        return next();
    // On the first visit, nothing else follows the welcome.
    if (!NewPlayer::CheckProgress_HasSeenMainMenu())
        return FinishRedirected();

    // The descriptions are cleared so that the same days are not offered again on the next visit.
    Action goOn = [service, next] {
        if (service)
            service->ClearRewardDescriptions();
        next();
    };
    const auto& days = service->RewardDescriptions();
    // An empty list also counts as all delivered, so nothing is shown for it. With the first of
    // three days delivered earlier and none today, the calendar opens; had one been delivered
    // today, it would not.
    if (std::ranges::all_of(days, &DailyRewardDescription::delivered) ||
        std::ranges::any_of(days, &DailyRewardDescription::deliveredToday))
        return goOn();
    auto claim = [goOn](SceneObject& window) {
        auto calendar = window.GetComponent<DailyRewardsWin>();
        // Set before the claim, so that an answer that comes at once still continues the chain.
        calendar->OnRewardClaimed = goOn;
        calendar->ClaimReward();
    };
    WinManager& windows = *WinManager::Instance();
    // Without the window nobody could claim, and the chain would stop, so goOn is called for a
    // missing one too.
    windows.WhenMissing(windows.ShowWindow("DailyRewardsWin", claim, {.IsFront = true}), goOn);
}

void EntryChecks::CheckTargetedSale(Action next) {
    const Ptr<ShopCatalog>& catalog = Services().Shop->ChannelCatalog();
    Ptr<TargetedSale> sale = catalog ? catalog->activeTargetedSale : nullptr;
    // The sale must be unseen and meant to pop up, and the player must know the shop already. Next
    // is moved into the routine, which then has to call it.
    if (sale && !sale->isSeen && sale->showPopupOnSeen &&
        Services().Profile->HasOnboardingProgress(Profile::OnboardingProgressType::IsShopTutorialComplete))
        StartRoutine(ShowTargetedSaleWin(sale, std::move(next)));
    else
        next();
}

// Waits for the window itself, which closes by its button, by Escape, with its time, and after a purchase.
Routine EntryChecks::ShowTargetedSaleWin(Ptr<TargetedSale> sale, Action next) {
    auto loaded = TargetedSaleWin::Create(sale);
    co_await loaded;
    if (auto window = loaded.Value())
        window->GetComponent<TargetedSaleWin>()->AwaitLook();
    // Gives the window a frame to become active. Otherwise the wait below could take it for closed
    // straight away.
    co_await NextFrame();
    // A window that failed to load or was destroyed also ends the wait, so the chain never hangs
    // on it.
    co_await WaitUntil([window = loaded.Value()] { return !window || !window->IsActive(); });
    next();
}

void EntryChecks::CheckQuests(Action next) {
    QuestWin::ShowQuestWin(false, std::move(next));
}

void EntryChecks::AttemptLastModeRestore(Action next) {
    // The last check. If it leads the player to another screen, next finds the menu no longer
    // current and does not unlock the page.
    PlayRoutes::AttemptLastModeRestore();
    next();
}
