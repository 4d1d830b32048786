/*
 * Runs the intro as a small state machine: load the scroll, drop it, wait for a press, open it,
 * then go on to the film. The events of the scroll drive SetMode, and SetMode in turn calls the
 * scroll and the prompts of the window. If loading fails, the state goes straight to EXITING.
 * Disabled clears everything, so that the state can be entered again.
 */
#include "onboarding/intro/IntroOnboardingState.h"

#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/content/ObjectTemplate.h"
#include "menu/StateMachine.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/intro/IntroOnboarding3d.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenManager.h"

constexpr const char* ScrollPath = "AppBase/UI/Prefabs/3DUI/IntroOnboarding3d";

DESCRIBE(IntroOnboardingWin, _scrollPromptUi);

void IntroOnboardingWin::SetScrollPromptActive(bool active) {
    TutorialTextBoxManager& boxes = *TutorialTextBoxManager::Instance();
    if (active) {
        boxes.ShowTextBox(TutorialTextBoxStyle::Glow, {0, 0.5f}, "onboarding.firstStory.title");
        // The prompt follows the text box after a second.
        AnimationUtils::PlayStandardInAnimation(*_scrollPromptUi, {.Delay = 1});
    } else {
        boxes.HideAllTextBoxes();
        AnimationUtils::PlayStandardOutAnimation(*_scrollPromptUi);
    }
}

void IntroOnboardingWin::SetDeckBoxPromptActive(bool active) {
    TutorialTextBoxManager& boxes = *TutorialTextBoxManager::Instance();
    if (active)
        boxes.ShowTextBox(TutorialTextBoxStyle::Glow, {0, 0.5f}, "onboarding.firstDeck.body");
    else
        boxes.HideAllTextBoxes();
}

DESCRIBE(IntroOnboardingState, _introOnboardingWin);

void IntroOnboardingState::Enabled() {
    // From the choice of an avatar, the way back must not lead to this scroll again.
    StateMachine()->ClearPreviousStateOnNextStateChange();
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::IntroOnboardingState);
    StartRoutine(LoadScroll());
}

void IntroOnboardingState::Disabled() {
    // Unlike the window's methods, this one allows for a manager that no longer exists.
    if (auto boxes = TutorialTextBoxManager::Instance())
        boxes->HideAllTextBoxes();
    // The copy is destroyed before the asset it was made from is unloaded.
    HideAll();
    AssetBundleLoadAssetOperation::Unload(_load);
    // SetMode drops a repeated mode. If EXITING stayed here, a failed load at the next visit would
    // be taken for a repeat and the player would be stuck.
    _mode = Mode::INVALID;
}

Routine IntroOnboardingState::LoadScroll() {
    // A catalog that is not ready gives null and so takes the same way out as a load that could
    // not start.
    _load = AssetCatalog::IsReady() ? AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(ScrollPath)
                                    : nullptr;
    // Without the scroll the film comes at once: the main menu would lead back here.
    if (!_load) {
        Log::Warning(Format("Asset catalog load failed. Attempting to load: {0}", ScrollPath));
        co_return SetMode(Mode::EXITING);
    }
    co_await _load;
    Asset<ObjectTemplate> scroll = _load->GetAsset<ObjectTemplate>();
    if (!scroll) {
        Log::Error(Format("Could not load prefab with name {0} in IntroOnboardingState", ScrollPath));
        co_return SetMode(Mode::EXITING);
    }
    _introOnboarding3d = SceneObject::Copy(scroll)->GetComponent<IntroOnboarding3d>();
    // The handlers are added before the drop begins, since the scroll reports its progress only
    // through these events.
    _introOnboarding3d->OnScrollIdle.Add(this, [this] { SetMode(Mode::IDLE_SCROLL); });
    _introOnboarding3d->OnScrollClick.Add(this, [this] { SetMode(Mode::OPEN_SCROLL); });
    _introOnboarding3d->OnScrollAnimationFinished.Add(this, [this] { SetMode(Mode::EXITING); });
    AnimationUtils::PlayFadeInAnimation(_introOnboardingWin->Object());
    SetMode(Mode::DROP_SCROLL);
}

void IntroOnboardingState::SetMode(Mode mode) {
    // Stores the new mode and compares the former one in a single step. A repeated call ends here,
    // so a second EXITING does not start the film twice.
    if (std::exchange(_mode, mode) == mode)
        return;
    switch (mode) {
        case Mode::DROP_SCROLL:
            return _introOnboarding3d->DropScroll();
        case Mode::IDLE_SCROLL:
            return _introOnboardingWin->SetScrollPromptActive(true);
        case Mode::OPEN_SCROLL:
            _introOnboarding3d->OpenScroll();
            return _introOnboardingWin->SetScrollPromptActive(false);
        case Mode::EXITING:
            MenuOnboardingProgress::Instance()->TransitionToIntroCinematic();
            // HideAll is handed over as a callback instead of being called here, which leaves the
            // time of hiding to the blackout.
            return LoadingScreenManager::Blackout(Bound(this, &IntroOnboardingState::HideAll));
        case Mode::INVALID:
            return;
    }
}

// Can run twice, from the blackout and from Disabled, or before a scroll was loaded, so both
// objects are checked first.
void IntroOnboardingState::HideAll() {
    if (_introOnboarding3d)
        SceneObject::Destroy(&_introOnboarding3d->Object());
    if (_introOnboardingWin)
        _introOnboardingWin->Object().SetActive(false);
}
