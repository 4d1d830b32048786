/*
 * Defines the steps of the start and the work behind them: sign on and find the content, download
 * it, load texts, rules and cards, ask for a match that still goes on, and wait for the services.
 * Steps hand results on through members such as _bundleUrl and through the static choices in
 * AssetCatalog, so their order matters. Where a step waits for a player or the backend, its
 * RunStep polls a flag that a callback changes. Failures that rule out a usable start end in
 * AskToBeginAnew, which does not return to its caller.
 */
#include <algorithm>

#include "app/InitializationState.h"
#include "app/SplashWin.h"
#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "cards/effects/FXFactory.h"
#include "cards/face/SharedCardArt.h"
#include "config/GameManager.h"
#include "config/loading/GameConfigurationLoad.h"
#include "engine/Bound.h"
#include "engine/content/BundleCache.h"
#include "match/session/GameNetworkManager.h"
#include "menu/StateMachine.h"
#include "modes/ranked/SeasonRolloverState.h"
#include "services/core/PubSub.h"
#include "services/core/ServerMessages.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Presence.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Events.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/DailyRewards.h"
#include "services/features/progress/Profile.h"
#include "services/features/shop/Packages.h"
#include "ui/PlatformUtils.h"
#include "ui/display/ProgressBar.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using enum Analytics::EventType;

// Takes a pointer to the member instead of the service itself, because the lists are built before
// the first step has waited for the ServicesManager. The service is looked up anew at every
// question.
template <class Service>
static InitializationStateStep WaitFor(const char* label, Ref<Service> ServicesManager::* service) {
    return {.LocKey = label, .ApproximateTimeSecs = 0.1f, .RunStep = [service] {
                return (Services().*service)->IsReady();
            }};
}

// The texts, the rules, and what cards are made of.
static bool HasEssentialContent() {
    // A card without an asset name needs no prefab and counts as there. HasCards is asked before
    // Config is followed, so that the graphics are looked at only once there are cards.
    const GameManager& game = GameManager::Instance();
    auto isThere = [](const CardPrefabAsset& card) {
        return card.Asset.empty() || FXFactory::Instance()->FindCardPrefabAsset(card.Type);
    };
    return LocalizationManager::HasMainTable() && game.HasCards() &&
           std::ranges::all_of(game.Config->CardSharedGraphics->CardPrefabAssets, isThere);
}

// Has to follow LoadGameConfiguration, since HasEssentialContent reads the cards and Config of the
// GameManager. The check waits until both the effects and the shared art have finished, as a
// prefab that is still loading would look like a missing one.
Routine InitializationState::LoadCardTemplates() {
    Ptr<SharedCardArt> art(&SharedCardArt::Instance());
    co_await FXFactory::Instance()->Initialize();
    while (art->IsLoading())
        co_await NextFrame();
    if (AssetCatalog::PlatformDownloadsBundles() && !HasEssentialContent())
        co_await AskToBeginAnew(AssetBundleManager::PopError());
}

// The main menu follows the last step.
auto InitializationState::StepsOfFirstStart() -> Steps {
    Steps all;
    // All four lists are built, from left to right, before the first step runs. Code outside the
    // lambdas therefore must not count on anything that a step brings about, such as the services
    // or the profile.
    for (Steps part : {StepsToContent(), StepsOfDownload(), StepsOfLoading(), StepsOfEveryStart()})
        std::ranges::move(part, std::back_inserter(all));
    return all;
}

// Signs on, and finds out which content there is and how much of it this player needs first.
auto InitializationState::StepsToContent() -> Steps {
    // Each step leans on the one before: the session can be asked for once the manager exists,
    // FindBundles takes the address out of that session, and FindContent passes the address on.
    Steps steps{
        {.LocKey = "Initializaing Services...",
         .ApproximateTimeSecs = 0.4f,
         .RunStep = [] { return static_cast<bool>(ServicesManager::Instance()); },
         .PostStep = [] { Services().SetAllowReconnect(true); }},
        {.LocKey = "Loading Auth Data...",
         .ApproximateTimeSecs = 3.1f,
         .RunStep = [] { return Services().AuthData() != nullptr; }},
        {.LocKey = "Initializing Asset Catelog...",
         .ApproximateTimeSecs = 0.1f,
         .AnalyticsEventType = InitializeAssetCatalog,
         .PreStep = [this] { FindBundles(); },
         .RunStepRoutine = [this] { return FindContent(); }},
    };

    // Decided while the list is built. On a first run the choice of content depends on the
    // profile, so a step waits for that and ChooseContent follows. In the other case the choice is
    // made right here, before any step has run.
    if (AssetCatalog::PlatformDownloadsBundles() && AssetCatalog::IsFirstRun()) {
        steps.push_back({.LocKey = "Loading Profile Data...",
                         .ApproximateTimeSecs = 1,
                         .PreStep = &BundleCache::RemoveAll,
                         .RunStep = [] { return Services().Profile->IsReady(); },
                         .PostStep = &ChooseContent});
    } else {
        if (AssetCatalog::PlatformDownloadsBundles())
            AssetCatalog::SetCacheExpiration();
        SetDownloadAllContent();
    }
    return steps;
}

auto InitializationState::StepsOfDownload() -> Steps {
    // ChooseDownload reads PreloadChoice, so the first step waits until that is settled. The
    // download begins in the second step's PostStep, after the player has agreed where that is
    // needed, and the last two steps watch it. The sounds start to load when it is complete and go
    // on beside the later steps, until StepsOfEveryStart waits for them.
    return {
        {.LocKey = "Waiting for preload choice...",
         .ApproximateTimeSecs = 0.1f,
         .AnalyticsEventType = AssetCatalogPreloadChoice,
         .RunStep = [] { return *AssetCatalog::PreloadChoiceMade; }},
        {.LocKey = "Waiting for download choice ...",
         .ApproximateTimeSecs = 1,
         .AnalyticsEventType = AssetDownloadWarning,
         .PreStep = [this] { ChooseDownload(); },
         .RunStep = [this] { return !_isMakingCarrierDataNetworkExitOrDownloadChoice; },
         .PostStep = [this] { BeginPreload(); }},
        {.LocKey = "Waiting for download to start ...",
         .ApproximateTimeSecs = 1,
         .AnalyticsEventType = AssetStartDownload,
         .RunStep = &AssetBundleManager::HasDownloadingStarted},
        {.LocKey = "Downloading ...",
         .ApproximateTimeSecs = 1,
         .AnalyticsEventType = AssetFinishDownload,
         .RunStepRoutine = [this] { return ShowDownload(); },
         .PostStep = [this] { _sounds = StartRoutine(AudioPlaybackManager::LoadSfx()); }},
    };
}

auto InitializationState::StepsOfLoading() -> Steps {
    // The services hear of the language once its texts have loaded. The configuration comes before
    // the card templates, which are checked against it, and both come before the question about a
    // match, so a player who is led into one from here has them loaded.
    return {
        {.LocKey = "Loading Localization Data...",
         .ApproximateTimeSecs = 0.3f,
         .PreStep = [] { LocalizationManager::SetLanguage(SettingsManager::Instance()->GetCurrentLanguage()); },
         .RunStep = [] { return !LocalizationManager::IsLoading(); },
         .PostStep =
             [] {
                 Services().SetCurrentLanguage(LocalizationManager::GetCurrentLanguageForServices(),
                                               ToString(LocalizationManager::CurrentLanguage()));
             }},
        WaitFor("Initializing Pub Sub Connection...", &ServicesManager::PubSub),
        {.LocKey = "Loading Game Manager...",
         .ApproximateTimeSecs = 0.5f,
         .AnalyticsEventType = GameManagerSetup,
         .RunStepRoutine = &LoadGameConfiguration},
        {.LocKey = "Loading Fx...", .ApproximateTimeSecs = 1.9f, .RunStepRoutine = &LoadCardTemplates},
        {.LocKey = "Checking for existing match...",
         .ApproximateTimeSecs = 0.5f,
         .AnalyticsEventType = CheckForMatchRejoin,
         .PreStep = [this] { AttemptRejoin(); },
         .RunStep = [this] { return _mayGoOnWithoutMatch; }},
        {.LocKey = "Loading Packages...",
         .ApproximateTimeSecs = 0.3f,
         .PreStep = [] { Services().Packages->Refresh(); },
         .RunStep = [] { return Services().Packages->IsReady(); }},
        WaitFor("Loading Inventory...", &ServicesManager::Inventory),
        WaitFor("Loading Daily Rewards...", &ServicesManager::DailyRewards),
        WaitFor("Loading Profile...", &ServicesManager::Profile),
        WaitFor("Loading Events...", &ServicesManager::Events),
        WaitFor("Checking for Server Messages...", &ServicesManager::ServerMessages),
    };
}

auto InitializationState::StepsOfEveryStart() -> Steps {
    // Shared by both starts. _sounds must have been set by then, either by Initialize after a
    // match or by the download step on a first start.
    return {{.LocKey = "Loading Audio SFX...", .ApproximateTimeSecs = 0.4f, .RunStep = [this] {
                 return !_sounds.IsRunning();
             }}};
}

// --- Which content ---

static std::string AsFolder(const std::string& address) {
    // "a/b" becomes "a/b/", and "a/b/" stays as it is. Nothing at all would become "/", which is
    // why FindBundles turns empty parts away first.
    return address.ends_with('/') ? address : address + "/";
}

void InitializationState::FindBundles() {
    if (!Services().IsProductionEnvironment())
        SettingsManager::Instance()->EnableFPSCounter(true);
    // Cleared before the early return, so that without an address from the backend no older one is
    // left over.
    _bundleUrl.clear();
    Ptr<AuthData> session = Services().AuthData();
    if (!session || session->quenbrelBundleUrl.empty() || session->quenbrelBundleHash.empty()) {
        Log::Warning("Asset Bundle Download info not received from backend.  Falling back to local.");
        return;
    }
    // The hash is a folder below the address: "a/b" and "h1" give "a/b/h1/".
    _bundleUrl = AsFolder(AsFolder(session->quenbrelBundleUrl) + session->quenbrelBundleHash);
    Log::Info("Asset Bundle Server URL received from backend: " + _bundleUrl);
}

Routine InitializationState::FindContent() {
    // Started beside this routine instead of awaited, so that errors can be picked up and shown
    // while it still runs.
    const RoutineHandle finding = StartRoutine(AssetCatalog::Instance()->Initialize(_bundleUrl));
    std::string lastError;
    // Errors are read after each frame and before the question whether the routine still runs, so
    // the frame in which it ends gets one more look. The last error is kept, because
    // AskToBeginAnew chooses its text by it.
    do {
        co_await NextFrame();
        if (std::string error = AssetBundleManager::PopError(); !error.empty())
            lastError = error;
        // The request goes on after its time has run out, but the player is told what the start waits for.
        if (AssetBundleManager::IsTimeout(lastError))
            ReportDownloadError(lastError);
    } while (finding.IsRunning());
    // An error alone does not stop the start. What counts is whether the lists are there at the
    // end, so a request that was slow but came through is no obstacle.
    if (AssetCatalog::Instance()->LacksLists())
        co_await AskToBeginAnew(lastError);
}

// Never ends: the start must not go on without cards and rules, nor past a match that may still go on.
Routine InitializationState::AskToBeginAnew(std::string error) {
    // The error is searched for the mark of a failed write, because other text may surround it.
    // Every error without that mark gets the advice to check the connection. The parameter is a
    // copy, since a routine can outlive its caller's string.
    const bool isDiskFull = error.find(HttpRequest::NotWritten) != std::string::npos;
    const char* key = isDiskFull ? "error.generic.diskFull" : "error.generic.checkInternet";
    Notices::Insist({.TitleText = Localized("error.generic.title"),
                     .BodyText = Localized(key, ""),
                     .ImageType = UIPopupWindow::GenericImageType::NoImage,
                     .ConfirmBtnText = Localized("options.buttons.retry"),
                     .ConfirmCallback = &ServicesManager::RebootApplication});
    // The condition stays false, so code behind a co_await of this routine is reached only when it
    // was not called. The way on is the button, which reboots the application.
    co_await WaitUntil([] { return false; });
}

// True stands for everything and false for the preload part. ChooseDownload picks the size to
// announce by it, and BeginPreload hands it to the catalog.
void InitializationState::SetDownloadAllContent() {
    *AssetCatalog::PreloadChoice = true;
    *AssetCatalog::PreloadChoiceMade = true;
}

void InitializationState::SetDownloadOnlyPreloadContent() {
    *AssetCatalog::PreloadChoice = false;
    *AssetCatalog::PreloadChoiceMade = true;
}

// A new player gets the first things first, an old one on a new device everything.
void InitializationState::ChooseContent() {
    using enum Profile::OnboardingProgressType;
    // Needs a profile that is ready, which the step's RunStep has waited for.
    if (Services().Profile->HasOnboardingProgress(HasSeenWelcomePopup))
        SetDownloadAllContent();
    else
        SetDownloadOnlyPreloadContent();
}

// Settles two things: whether the player is asked first, and whether the rest may follow in the
// background. Off carrier data, or with nothing to download, nobody is asked and the background
// stays allowed. On carrier data 100 MB still go unasked, while 101 MB bring up the question.
void InitializationState::ChooseDownload() {
    constexpr int LargestUnaskedMB = 100;
    using Stats = AssetCatalog::BundleDownloadStats;
    _fileSizeMB = static_cast<int32_t>(*AssetCatalog::PreloadChoice ? Stats::GetTotalDownloadSizeInMB()
                                                                    : Stats::GetMinimumDownloadSizeInMB());
    _downloadRemainingAssetsInBackground = true;
    if (Stats::GetTotalDownloadSizeInMB() <= 0 || !PlatformUtils::IsUsingCarrierDataNetwork())
        return;
    // Holds on carrier data even if the size is small enough to go unasked, since that size may
    // cover the preload part alone.
    _downloadRemainingAssetsInBackground = false;
    if (_fileSizeMB > LargestUnaskedMB)
        AskOnCarrierNetwork();
}

void InitializationState::AskOnCarrierNetwork() {
    // Raised within PreStep, so RunStep finds it set at its first question and the step waits. The
    // confirm callback lowers it again.
    _isMakingCarrierDataNetworkExitOrDownloadChoice = true;
    Notices::Insist({.TitleText = Localized("carrierData.download.title"),
                     .TopBodyText = Localized("carrierData.download.topBody"),
                     .BodyText = Localized("carrierData.download.body", _fileSizeMB),
                     .ImageType = UIPopupWindow::GenericImageType::DownloadRequired,
                     .ConfirmBtnText = Localized("carrierData.downloadAccept"),
                     .ConfirmCallback = Bound(this, [this] {
                         _isMakingCarrierDataNetworkExitOrDownloadChoice = false;
                         Log::Info("The user has chosen to continue.");
                     })});
    _splashWin->ToggleDownloadWarningVisibility(true);
}

void InitializationState::BeginPreload() {
    // Done whether or not the warning was shown, so both ways through ChooseDownload end alike.
    _splashWin->ToggleDownloadWarningVisibility(false);
    // Not awaited: the preload runs on beside the steps, and the next two follow it through
    // AssetBundleManager and AssetCatalog.
    StartRoutine(
        AssetCatalog::Instance()->BeginPreload(*AssetCatalog::PreloadChoice, _downloadRemainingAssetsInBackground));
}

// --- The download ---

Routine InitializationState::ShowDownload() {
    int total = AssetCatalog::TotalDownloads();
    // With nothing to download the bar keeps its colour and its tween, as in any other step.
    if (total < 1)
        co_return;
    const Colour green{0.55f, 1, 0.45f, 1};
    _splashWin->GetProgressBar()->SetColour(green);
    // Keeps the step's tween from moving the bar while the download is shown. The next step starts
    // a new one from its own fill.
    _barAnimation.Stop();
    // FindContent may have raised this for a request that ran out of time. Lowered here, it lets
    // the download tell of its own first error.
    _hasShownDownloadError = false;
    // Completion alone ends the loop, whatever errors come up. With a total of 40 and 30
    // remaining, the message counts 10 of 40. Should more remain than the total taken at the
    // start, the count is held at 0 instead of going negative.
    while (!AssetCatalog::PreLoadComplete()) {
        // A player who waits for a long download is not idle.
        Services().ResetIdleTimer();
        if (std::string error = AssetBundleManager::PopError(); !error.empty())
            ReportDownloadError(error);
        if (total == AssetBundleManager::NotStarted)
            total = AssetCatalog::TotalDownloads();
        else
            _splashWin->SetDownloadMessage(Localized("preloading.message") + " ",
                                           std::max(0, total - AssetCatalog::RemainingDownloads()), total);
        co_await NextFrame();
    }
    _splashWin->EndDownloadMessage();
    _splashWin->GetProgressBar()->SetColour(Colour::White);
}

// Tells the player of the first error only. The download goes on.
void InitializationState::ReportDownloadError(const std::string& error) {
    if (std::exchange(_hasShownDownloadError, true))
        return;
    Notices::Insist({.TitleText = Localized("error.generic.title"),
                     .BodyText = Localized(AssetBundleManager::TextKeyOf(error), error),
                     .ImageType = UIPopupWindow::GenericImageType::NoImage,
                     .ConfirmBtnText = "OK",
                     .ShowCloseBtn = true});
}

// --- The game's configuration ---

static void RefuseDevice() {
    Notices::Insist({.TitleText = Localized("error.generic.title"),
                     .BodyText = Localized("error.nso.generic", "Big Endian devices not supported"),
                     .ImageType = UIPopupWindow::GenericImageType::SomethingWentWrong,
                     .ConfirmCallback = [] {
                         // On a mobile platform the button does nothing beyond the notice itself.
                         if (!PlatformUtils::IsMobilePlatform())
                             SettingsManager::Instance()->QuitApplication();
                     }});
}

Routine InitializationState::LoadGameConfiguration() {
    auto load = GameManager::Instance().Initialize();
    if (load->IsDeviceRefused())
        RefuseDevice();
    // The first question comes at once, so a load that is already done costs no frame. The notice
    // for a refused device does not hold this routine up: Update alone decides when it ends.
    while (!load->Update())
        co_await NextFrame();
}

// --- A match that goes on ---

// Matches begin while any of the menus is open, or already now.
void InitializationState::InstallWayToMatches() {
    // Both lambdas keep the machine and not this state, so they do not depend on it once another
    // state has taken over. Each run of Initialize puts new ones in place of the old.
    WinManager::Instance()->TriggerSeasonRollover = [machine = StateMachine()] {
        if (const Ref<SceneObject>& state = machine->CurrentState())
            SeasonRolloverState::TriggerSeasonRollover(*state->GetComponent<State>());
    };
    // Goes directly to the machine, because a match begins even while the current state is locked.
    GameNetworkManager::Instance()->LoadGameBoardDelegate = [machine = StateMachine()] {
        machine->ChangeState({.stateName = "ExitState", .IsFinal = true});
    };
}

static const char* TextAboutLastMatch(const ClientMatchRejoinResult& answer) {
    // The result must match one of these words exactly, case included. Any other, or none, falls
    // through to the two texts at the end.
    static constexpr std::pair<std::string_view, const char*> Results[] = {
        {"win", "matchError.won"}, {"loss", "matchError.lost"}, {"draw", "matchError.drawn"}};
    for (const auto& [result, text] : Results) {
        if (answer.lastResult == result)
            return text;
    }
    // The client may have been closed in the match's last moments, so its result may be known already.
    return answer.hasMissedEnd || answer.isLastDecided ? "matchError.decided" : "matchError.message";
}

void InitializationState::AttemptRejoin() {
    Services().Presence->SetDisallowSpectators(!SettingsManager::Instance()->AllowSpectate());
    // Must come before the request: an answer given at once would otherwise be overwritten, and
    // the step would wait for good.
    _mayGoOnWithoutMatch = false;
    Services().Matching->AttemptRejoin(Bound(this, [this](const ClientMatchRejoinResult& answer) {
        // Nobody knows whether the last match still goes on. If it did, beginning another one would lose it.
        if (HTTPUtils::IsAnswerLost(answer.resultCode)) {
            // Started on its own, since this callback cannot wait. What holds the start is
            // _mayGoOnWithoutMatch, which stays false on this path.
            StartRoutine(AskToBeginAnew(""));
            return;
        }
        const Ptr<MatchReady>& match = answer.gameReadyPlayerClient;
        const bool wasInterrupted = GameNetworkManager::TakeInterruption();
        // Here too the flag stays false, so the remaining steps do not run on to the main menu
        // while the match is being entered.
        if (answer.resultCode == ResultCode::Ok && match && !match->requestId.empty())
            return GameNetworkManager::Instance()->ProcessMatchReady(*match);
        auto goOn = Bound(this, [this] { _mayGoOnWithoutMatch = true; });
        // A missed end is news in any case. An interruption is news unless the end was seen
        // elsewhere: interrupted here but finished on another device, the match brings no notice.
        const bool isNews = answer.hasMissedEnd || (wasInterrupted && !answer.wasEndSeenElsewhere);
        // An answer that arrived but reports a failure lets the start go on without a word. With
        // news, goOn is called when the notice is hidden, so the step lasts until the player has
        // dismissed it.
        if (answer.resultCode != ResultCode::Ok || !isNews)
            return goOn();
        Notices::Insist({.TitleText = Localized("matchError.title"),
                         .TopBodyText = Localized(TextAboutLastMatch(answer)),
                         .ClickingBackgroundTriggersHide = true,
                         .HideCallback = goOn});
    }));
}
