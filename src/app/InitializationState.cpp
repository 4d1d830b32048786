/*
 * Runs the client's start as one routine: Initialize picks a list of steps, Run takes them one
 * after another while the progress bar moves, and then the splash goes and the main menu opens.
 * HasGameLoaded in the settings chooses between the long start and the short one after a match.
 * EnterMainMenu sets it at the very end, so whatever reads it earlier still sees how this start
 * began.
 */
#include "app/InitializationState.h"

#include <algorithm>

#include "app/FaultWatch.h"
#include "app/SplashWin.h"
#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Stopwatch.h"
#include "engine/GameTime.h"
#include "engine/content/AssetCache.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "menu/StateMachine.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Campaign.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/display/ProgressBar.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/ServiceDialogs.h"

DESCRIBE(InitializationState, _splashWin, _lightsCamera, _uiCamera);

ClassWide<bool> InitializationState::_isIniting;

// True after a match: everything but the sounds is still loaded.
static bool HasGameLoaded() {
    return SettingsManager::Instance()->HasGameLoaded;
}

void InitializationState::Created() {
    State::Created();
    // The last scene ended behind a loading screen, which must not blink when this one begins.
    if (HasGameLoaded())
        _loadingScreen.emplace("InitializationState", LoadingScreenOptions{.IsImmediate = true});
}

Routine InitializationState::Initialize() {
    *_isIniting = true;
    InstallWayToMatches();
    // Notices of the early steps already need texts, well before the step that waits for the
    // localisation data.
    if (!HasGameLoaded())
        LocalizationManager::Initialize(SettingsManager::Instance()->GetCurrentLanguage());
    co_await AssetCatalog::Instance()->InitializeLocalResources();

    Log::Info(Format("APP INIT: {0} bit", sizeof(void*) <= 4 ? 32 : 64));
    GameTime::SetTargetFrameRate(PlatformUtils::UsualFrameRate());
    _splashWin->InitializeProgressBar();
    if (HasGameLoaded()) {
        // The single step of this list waits for _sounds, so the loading has to begin before it.
        // On a first start the download step begins it instead.
        _sounds = StartRoutine(AudioPlaybackManager::LoadSfx());
        co_await Run(StepsOfEveryStart());
    } else {
        ShowSplash();
        co_await Run(StepsOfFirstStart());
    }

    Device::SetSleepTimeout(Device::SystemSleep);
    AssetCache::UnloadUnused();
    // Has to come before EnterMainMenu sets HasGameLoaded, or a first start would drop the splash
    // at once instead of fading it out.
    HideSplash();
    EnterMainMenu();
}

void InitializationState::ShowSplash() {
    Device::SetSleepTimeout(Device::NeverSleep);
    FaultWatch::Begin();
    // While the lights camera is off, the UI camera has to fill the background itself. HideSplash
    // sets it back to depth only, so that the UI lies over what the lights camera draws.
    _lightsCamera->SetActive(false);
    _uiCamera->SetClear(CameraClear::Colour);
    _uiCamera->SetBackground(Colour::Black);
    AnimationUtils::PlayFadeInAnimation(_splashWin->Object());
}

void InitializationState::HideSplash() {
    _uiCamera->SetClear(CameraClear::DepthOnly);
    _lightsCamera->SetActive(true);
    if (HasGameLoaded()) {
        DestroyInitializationOnlyAssets();
        _loadingScreen.reset();
        return;
    }
    // The window has to outlast its own fade, so it is destroyed in the callback.
    AnimationUtils::PlayFadeOutAnimation(_splashWin->Object(),
                                         {.CompleteCallback = [this] { DestroyInitializationOnlyAssets(); }});
}

void InitializationState::DestroyInitializationOnlyAssets() {
    if (_splashWin)
        SceneObject::Destroy(&_splashWin->Object());
    ServiceDialogs::Instance()->DestroyFirstTimeLoginWin();
}

void InitializationState::EnterMainMenu() {
    SettingsManager& settings = *SettingsManager::Instance();
    settings.HasGameLoaded = true;
    auto services = ServicesManager::Instance();
    const MatchCampaignDesc& last = settings.LastMatchCampaignDesc;
    if (last.CampaignId != 0 && services && services->Campaign)
        services->Campaign->CheckCampaignProgress(last.CampaignId, last.IsMastery);
    Analytics::Report(Analytics::EventType::InitializationStateComplete);
    ChangeState("MainMenu");
    *_isIniting = false;
}

// --- Running the steps ---

Routine InitializationState::Run(Steps steps) {
    float total = 0;
    for (const InitializationStateStep& step : steps)
        total += step.ApproximateTimeSecs;
    // Steps of 1 and 3 seconds get a quarter and three quarters of the bar: the first moves it
    // from 0 to 0.25 within 2 seconds, the second from 0.25 to 1 within 6. A step that ends early
    // leaves a gap, which the bar jumps when the next one starts from its own fill. The times must
    // not add up to 0, because the total is a divisor.
    float fill = 0;
    for (const InitializationStateStep& step : steps) {
        float range = step.ApproximateTimeSecs / total;
        // The last step's tween may still be under way, and two of them would write to the same
        // bar.
        _barAnimation.Stop();
        // The bar takes twice as long as the step is expected to, so that it still moves when the step is slow.
        _barAnimation =
            Tween::Value(*_splashWin, fill + range,
                         [bar = _splashWin->GetProgressBar()](float value) { bar->SetCurrent(std::min(1.0f, value)); },
                         {.From = fill, .Seconds = 2 * step.ApproximateTimeSecs});
        fill += range;
        co_await Run(step);
        constexpr float PauseAfterStep = 0.025f;
        co_await WaitSeconds(PauseAfterStep);
    }
}

Routine InitializationState::Run(InitializationStateStep step) {
    Stopwatch watch;
    watch.Start();
    Log::Info(Format("Start {0}, timeStarted:{1}", step.LocKey, GameTime::RealSinceStart()));
    if (step.AnalyticsEventType != Analytics::EventType::None)
        Analytics::Report(step.AnalyticsEventType);
    if (step.PreStep)
        step.PreStep();
    if (step.RunStepRoutine)
        co_await step.RunStepRoutine();
    // Without RunStep the loop is skipped. Otherwise the first question comes in the same frame as
    // PreStep if no routine lies between, and a frame passes even after the answer true.
    for (bool isDone = !step.RunStep; !isDone;) {
        isDone = step.RunStep();
        co_await NextFrame();
    }
    if (step.PostStep)
        step.PostStep();
    Log::Info(Format("End {0}, timeEnded:{1}, Length:{2}", step.LocKey, GameTime::RealSinceStart(),
                     static_cast<double>(watch.ElapsedMilliseconds()) / 1000));
}
