/*
 * Ties one window to the time a state is current: the window is asked for by name, kept when its
 * load finishes, and handed over to be hidden and destroyed when the state is left.
 */
#include "menu/WindowState.h"

#include <utility>

#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(WindowState) {}

void WindowState::OpenWindow(const std::string& name) {
    // The window of the last visit may still be fading out, and would take the new one with it.
    WinManager::Instance()->DestroyWindow(name);
    auto loaded = [this, name](SceneObject& window) {
        if (!IsCurrent())
            return WinManager::Instance()->DestroyWindow(name);
        if (_window)
            return;
        _window = &window;
        HandleOnWindowLoaded(window);
    };
    WinManager::Instance()->PreloadWin(name, Bound(this, loaded));
}

void WindowState::HideForPurchasePicker() {
    if (_window)
        AnimationUtils::PlayStandardOutAnimation(*_window);
}

void WindowState::ShowAfterPurchasePicker() {
    if (_window)
        AnimationUtils::PlayStandardInAnimation(*_window);
}

Routine WindowState::StartExiting(std::string) {
    // Emptying `_window` in the same step matters for the next visit: while it is set, the
    // callback in OpenWindow ignores a newly loaded window.
    MainMenuNavChangeAnimator::EnsureWindowGetsHidden(std::exchange(_window, nullptr), OnceHidden::Destroy);
    co_return;
}
