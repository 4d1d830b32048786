#pragma once

#include <functional>

#include "base/Enum.h"
#include "engine/SceneObject.h"
#include "ui/windows/EscapableWindow.h"

class QuorrinWindow;

// Invites a guest to register: tells what that brings, or warns before something is bought for an account that only
// this device knows.
class AccountRegistrationPrompts : public EscapableWindow {
    DESCRIBED(AccountRegistrationPrompts, EscapableWindow)

public:
    NESTED_ENUM(RegistrationPromptType, int32_t, Incentives, Warning);

    Event<> OnSignUpNowPressed;

    void Show(RegistrationPromptType promptType, std::function<void()> onSignUpLaterPressed = {});
    void Hide();

private:
    void Created() override;
    void HandleSignUpNow();
    void HandleSignUpLater();
    void SaveDontShowAgain() const;

    // May be none.
    Ref<QuorrinWindow> _quorrinWindow;
    Ref<SceneObject> _incentivesWin;
    Ref<Button> _incentivesSignUpNowButton;
    Ref<Button> _incentivesSignUpLaterButton;
    Ref<SceneObject> _warningWin;
    Ref<Button> _warningSignUpNowButton;
    Ref<Button> _warningSignUpLaterButton;
    Ref<Toggle> _dontShowAgainToggle;

    RegistrationPromptType _promptType = RegistrationPromptType::Incentives;
    std::function<void()> _onSignUpLaterPressedCallback;
};
