#pragma once

#include "assets/AssetBundleLoadOperation.h"
#include "menu/State.h"

class IntroOnboarding3d;

// Asks for a press on the scroll.
class IntroOnboardingWin : public Component {
    DESCRIBED(IntroOnboardingWin, Component)

public:
    void SetScrollPromptActive(bool active);
    void SetDeckBoxPromptActive(bool active);

private:
    Ref<SceneObject> _scrollPromptUi;
};

// What a new player sees first: a scroll, from which the opening film springs.
class IntroOnboardingState : public State {
    DESCRIBED(IntroOnboardingState, State)

public:
    void HandleOnDeckBoxAnimationFinished() { SetMode(Mode::DROP_SCROLL); }

private:
    enum class Mode { INVALID, DROP_SCROLL, IDLE_SCROLL, OPEN_SCROLL, EXITING };

    void Enabled() override;
    void Disabled() override;
    Routine LoadScroll();
    void SetMode(Mode mode);
    void HideAll();

    Ref<IntroOnboardingWin> _introOnboardingWin;

    Ref<IntroOnboarding3d> _introOnboarding3d;
    Ptr<AssetBundleLoadAssetOperation> _load;
    Mode _mode = Mode::INVALID;
};
