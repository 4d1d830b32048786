/*
 * Links the versus tiles to the play window and the arena route. A press on casual or ranked goes
 * through a warning first, and only its continuation opens the play window. `_landingWin` is empty
 * until the window has loaded, so the calls around the purchase picker test it.
 */
#include "modes/landing/VersusLandingState.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/DemoMode.h"
#include "modes/landing/VersusLandingWin.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"

DESCRIBE(VersusLandingState) {}

void VersusLandingState::HandleOnWindowLoaded(SceneObject& window) {
    LandingState::HandleOnWindowLoaded(window);
    _landingWin = window.GetComponent<VersusLandingWin>();
    if (!_landingWin)
        return Log::Info(Format("VersusLandingState.OnEnable() loaded window:{0}, has no VersusLandingWin component.",
                                window.Name()));
    _landingWin->OnCasual.Add(this, &VersusLandingState::ShowVersusCasualPlayUi);
    // Of the two play window tiles, only ranked is refused here in a demo.
    _landingWin->OnRanked.Add(this, [this] {
        if (!RefusesInDemo())
            WarnAndShowPlayWin(PlayModeType::RankedPlay);
    });
    _landingWin->OnVersusArena.Add(&PlayRoutes::HandleOnVsArena);
    _landingWin->Show(false);

    // A window that was left open returns directly, without the warning and without the flag that
    // `WarnAndShowPlayWin` sets.
    for (PlayModeType mode : {PlayModeType::CasualPlay, PlayModeType::RankedPlay}) {
        if (PlayWindows::TakeLeftOpen(mode))
            ShowPlayWin(mode);
    }
}

void VersusLandingState::WarnAndShowPlayWin(PlayModeType mode) {
    PlayRoutes::ShowVersusWarning(Bound(this, [this, mode] {
        // Set only once the warning lets the player go on, and before the window shows.
        _isPlayWinShownFromState = true;
        ShowPlayWin(mode);
    }));
}

void VersusLandingState::ShowPlayWin(PlayModeType mode) {
    // Anything but ranked opens the casual window.
    mode == PlayModeType::RankedPlay ? _playWin->ShowForRankedPlay() : _playWin->ShowForCasualPlay();
}

void VersusLandingState::HideForPurchasePicker() {
    if (_landingWin)
        _landingWin->Hide();
}

void VersusLandingState::ShowAfterPurchasePicker() {
    if (_landingWin)
        _landingWin->Show(true);
}
