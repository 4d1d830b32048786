#include "modes/landing/LandingState.h"

#include "menu/BarBackButton.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"
#include "ui/windows/WinManager.h"

using NavId = MainMenuNavData::Id;

DESCRIBE(LandingState) {}

void LandingState::Created() {
    State::Created();
    _playWin = PlayWindows::Instance()->GetPlayWin();
    _playWin->OnBack.Add(this, &LandingState::HandleOnPlayWinBack);
    _playWin->OnClose.Add(this, &LandingState::HandleOnPlayWinHidden);
}

void LandingState::Enabled() {
    StartRoutine(LoadWindow());
}

void LandingState::Disabled() {
    _isPlayWinShownFromState = false;
}

Routine LandingState::LoadWindow() {
    // That of the last visit may still be fading.
    WinManager::Instance()->DestroyWindow(GetWinName());
    auto loaded = WinManager::Instance()->PreloadWin(GetWinName());
    co_await loaded;
    if (!loaded.Value() || !IsCurrent())
        co_return;
    _window = loaded.Value();
    _window->GetComponentInChildren<BarBackButton>(true)->OnClick.Add(
        [] { MainMenuNavManager::Instance()->HandleOnBackClicked(); });
    HandleOnWindowLoaded(*_window);
}

Routine LandingState::StartExiting(std::string) {
    MainMenuNavChangeAnimator::EnsureWindowGetsHidden(std::exchange(_window, nullptr), true);
    co_return;
}

void LandingState::HandleOnPlayWinBack() {
    if (IsCurrent() && !_isPlayWinShownFromState && _playWin->GetPlayMode() != SettingsData::PlayMode::Challenge)
        MainMenuNavManager::Instance()->SetNavIds(NavId::Main, NavId::Invalid, MainMenuNavData::SlideStyle::Normal);
}

void LandingState::HandleOnPlayWinHidden(bool isClosedToEnterDeckEditorState) {
    if (isClosedToEnterDeckEditorState || !IsCurrent() || !_window ||
        _playWin->GetPlayMode() == SettingsData::PlayMode::Challenge)
        return;
    HandleOnPlayWinClosed();
}
