#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/InitializationStateStep.h"
#include "engine/motion/Tween.h"
#include "menu/State.h"
#include "ui/loading/LoadingScreenRequest.h"

class SplashWin;

// Brings the client up, step by step, and leads on to the main menu. After a match most of it is still there, and only
// the sounds are loaded again.
class InitializationState : public State {
    DESCRIBED(InitializationState, State)

public:
    static bool IsIniting() { return *_isIniting; }

private:
    void Created() override;
    void FirstFrame() override { StartRoutine(Initialize()); }

    Routine Initialize();
    void ShowSplash();
    void HideSplash();
    void DestroyInitializationOnlyAssets();
    void EnterMainMenu();

    // --- The steps ---

    using Steps = std::vector<InitializationStateStep>;
    Steps StepsOfFirstStart();
    Steps StepsToContent();
    Steps StepsOfDownload();
    Steps StepsOfLoading();
    Steps StepsOfEveryStart();
    Routine Run(Steps steps);
    Routine Run(InitializationStateStep step);

    void FindBundles();
    Routine FindContent();
    static Routine AskToBeginAnew(std::string error);
    static void ChooseContent();
    void ChooseDownload();
    static void SetDownloadAllContent();
    static void SetDownloadOnlyPreloadContent();
    void AskOnCarrierNetwork();
    void BeginPreload();
    Routine ShowDownload();
    void ReportDownloadError(const std::string& error);
    static Routine LoadGameConfiguration();
    static Routine LoadCardTemplates();
    void AttemptRejoin();
    void InstallWayToMatches();

    Ref<SplashWin> _splashWin;
    Ref<SceneObject> _lightsCamera;
    Ref<Camera> _uiCamera;

    // Where content is downloaded from. Empty: from the machine that the client was built on.
    std::string _bundleUrl;
    int32_t _fileSizeMB = 0;
    bool _downloadRemainingAssetsInBackground = false;
    bool _isMakingCarrierDataNetworkExitOrDownloadChoice = false;
    bool _hasShownDownloadError = false;
    // False while the backend is asked for a match that still goes on, and when the player is on the way into one.
    bool _mayGoOnWithoutMatch = false;
    Tween _barAnimation;
    // Loads the sounds while other steps wait for the backend.
    RoutineHandle _sounds;

    static ClassWide<bool> _isIniting;
    std::optional<LoadingScreenRequest> _loadingScreen;
};
