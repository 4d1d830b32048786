/*
 * Asks the foreground window once a frame, from being enabled on, to take this processor, until
 * one accepts; being disabled ends the asking.
 */
#include "ui/windows/UiGamepadInputProcessor.h"

#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(UiGamepadInputProcessor) {}

static Ref<QuorrinWindow> FrontWindow() {
    auto manager = WinManager::Instance();
    return manager ? manager->GetForegroundWindow() : nullptr;
}

void UiGamepadInputProcessor::Enabled() {
    _isRegistered = false;
    StartRoutine(Register());
}

Routine UiGamepadInputProcessor::Register() {
    while (!_isRegistered) {
        // No manager, no front window and a refusal all come to the same: another try in the next
        // frame.
        if (auto window = FrontWindow())
            _isRegistered = window->TryRegisterUiInputProcessor(this);
        co_await NextFrame();
    }
}

void UiGamepadInputProcessor::Disabled() {
    // The object may stay active, and would go on to register.
    StopAllRoutines();
    if (!std::exchange(_isRegistered, false))
        return;
    if (auto window = FrontWindow())
        window->TryUnRegisterUiInputProcessor(this);
}
