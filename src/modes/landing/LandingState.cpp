/*
 * Connects a menu tab to the play window. Created fetches that window and subscribes to its back
 * and close events, and both handlers act only while this state is the current one.
 */
#include "modes/landing/LandingState.h"

#include "menu/BarBackButton.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"

using NavId = MainMenuNavData::Id;

DESCRIBE(LandingState) {}

void LandingState::Created() {
    WindowState::Created();
    _playWin = PlayWindows::Instance()->GetPlayWin();
    _playWin->OnBack.Add(this, &LandingState::HandleOnPlayWinBack);
    _playWin->OnClose.Add(this, &LandingState::HandleOnPlayWinHidden);
}

void LandingState::HandleOnWindowLoaded(SceneObject& window) {
    window.GetComponentInChildren<BarBackButton>(Inactive::Include)->OnClick.Add([] {
        MainMenuNavManager::Instance()->HandleOnBackClicked();
    });
}

// With the flag set, back changes no navigation here.
void LandingState::HandleOnPlayWinBack() {
    if (IsCurrent() && !_isPlayWinShownFromState)
        MainMenuNavManager::Instance()->SetNavIds(NavId::Main, NavId::Invalid, MainMenuNavData::SlideStyle::Normal);
}

// Whatever passes these checks reaches HandleOnPlayWinClosed, so an override can count on this
// state being current and having a window.
void LandingState::HandleOnPlayWinHidden(bool isClosedToEnterDeckEditorState) {
    if (isClosedToEnterDeckEditorState || !IsCurrent() || !Window() ||
        _playWin->GetPlayMode() == SettingsData::PlayMode::Challenge)
        return;
    HandleOnPlayWinClosed();
}
