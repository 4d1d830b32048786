/*
 * Shows the header, the answers and the countdown of the opening hand, and hands presses and
 * minimizing on as events of its own. ToggleVisible brings the window in and out, while
 * UpdatePrompt and UpdateUi work out what may be seen from whether the player may answer and
 * whether the cards are put aside. The buttons also depend on the marks, which only the listener
 * knows, so it has to call UpdateUi after a change of either.
 */
#include "match/hud/mulligan/MulliganWin.h"

#include "audio/AudioPlaybackManager.h"
#include "cards/ScreenRects.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match/hud/AlphaStep.h"
#include "match/hud/prompts/MinimizeToggle.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/PassingNotices.h"

// The limit itself counts: the warning is on at 15 seconds, and off at 16.
static constexpr int32_t ShowTimerCutoffTime_ = 15;
// The window comes when the cards have been dealt.
static constexpr float SecondsBeforeShowing = 1.5f;

DESCRIBE(MulliganWin, Answers, HeaderText, HeaderContainer, PromptParent, QuorrinParent, QuorrinValue,
         BackgroundVignette, ConfirmButton, CancelButton, MinimizeToggle, ToggleAlphaDuration, MinimizeBackgroundAlpha);

void MulliganWin::Created() {
    ConfirmButton->OnClick.Add(this, [this] { OnConfirmPressed(); });
    CancelButton->OnClick.Add(this, [this] { OnCancelPressed(); });
    MinimizeToggle->OnMinimizeChange.Add(this, &MulliganWin::HandleOnMinimize);
    // Kept because minimizing changes the alpha of the picture, and maximizing needs the first
    // colour to return to.
    _vignetteColour = BackgroundVignette->Colour();
    // The header hangs from here. It must not lie over the names of the cards, which are larger on tablets, and phones
    // have the least room above them.
    const float height = PlatformUtils::IsMobileLayout() ? 0 : PlatformUtils::HasLargeControls() ? 150 : 90;
    HeaderContainer->Object().Parent()->Transform().SetLocalPosition({0, height});
}

void MulliganWin::ToggleVisible(bool isVisible) {
    // Hiding is asked for more than once, by the player's answer and again by the host's. Without
    // this the sound and the movement would start anew.
    if (std::exchange(_isVisible, isVisible) == isVisible)
        return;
    // A hide may come while the window still waits to be shown, so earlier animations are stopped
    // before new ones start.
    AnimationUtils::StopAnimations(*this);
    auto soundChains = [] { AudioPlaybackManager::PlayGenericEvent("board_lanterns"); };
    if (!isVisible) {
        soundChains();
        Tween::LocalPosition(HeaderContainer->Transform(), {0, 900}, {.Seconds = 0.5f, .Curve = Curve::EaseIn});
        return AnimationUtils::PlayFadeOutAnimation(Object());
    }
    AnimationUtils::PlayFadeInAnimation(Object(), {.Delay = SecondsBeforeShowing});
    Tween::LocalPosition(
        HeaderContainer->Transform(), {0, PlatformUtils::IsMobileLayout() ? 400.f : 350.f},
        {.Seconds = 0.4f, .Delay = SecondsBeforeShowing, .Curve = Curve::EaseOutBack, .OnBegin = soundChains});
}

void MulliganWin::MakeRoomFor(const std::optional<Rect>& area) {
    // Without an area nothing is in the way, and both parts step back to full alpha. Calls must
    // therefore go on after the boxes are gone.
    const bool isInTheWay = area && ScreenRects::Overlap(*area, ScreenRects::Of(Rectangle::Of(*HeaderContainer)));
    StepTowardsAlpha(*HeaderContainer, isInTheWay ? 0 : 1);
    // The enlarged card of phones reaches over the buttons.
    StepTowardsAlpha(*Answers, area && PlatformUtils::IsMobileLayout() ? 0 : 1);
}

void MulliganWin::SetHeader(const std::string& titleKey) {
    HeaderText->SetKey(titleKey);
    UpdatePrompt();
}

// Replaces the text that SetHeader has set, so it has to be called after it.
void MulliganWin::SetWhoChooses(const std::string& text) {
    HeaderText->SetLocalizedText(text);
}

bool MulliganWin::MayAnswer() const {
    return !GameNetworkManager::Instance()->IsSpectating();
}

// Cards that are put aside can't be tapped.
void MulliganWin::UpdatePrompt() {
    // The prompt also gives way to the time warning, so this must run after QuorrinParent is
    // switched.
    PromptParent->SetActive(MayAnswer() && !IsMinimized() && !QuorrinParent->IsActiveSelf());
}

void MulliganWin::ShowTimeRemaining(int32_t seconds) {
    const bool isShort = seconds <= ShowTimerCutoffTime_;
    // Read before the switch below, so that the notice is given once: going from 16 to 15 tells
    // it, going from 15 to 14 doesn't.
    const bool wasShort = QuorrinParent->IsActiveSelf();
    QuorrinParent->SetActive(isShort);
    UpdatePrompt();
    if (!isShort)
        return;
    // The clock may run past the end before the host answers; -2 is shown as 0.
    const std::string text = Localized("brisel.match.mulligan.warning.prompt", std::max(seconds, 0));
    QuorrinValue->SetText(text);
    if (!wasShort && MayAnswer())
        PassingNotices::Instance()->TellIfCovered(Object(), text);
}

void MulliganWin::UpdateUi(bool hasMarkedCards) {
    // One button is shown at a time: confirm with marks, cancel without. Watchers get neither, nor
    // does a player who has put the cards aside.
    const bool isAsked = MayAnswer() && !IsMinimized();
    ConfirmButton->Object().SetActive(isAsked && hasMarkedCards);
    CancelButton->Object().SetActive(isAsked && !hasMarkedCards);
}

bool MulliganWin::IsMinimized() const {
    return MinimizeToggle->IsMinimized();
}

void MulliganWin::HandleOnMinimize(bool isMinimized) {
    Tween::Colour(*BackgroundVignette,
                  isMinimized ? _vignetteColour.WithAlpha(MinimizeBackgroundAlpha) : _vignetteColour,
                  {.Seconds = ToggleAlphaDuration});
    UpdatePrompt();
    OnMinimizeChange(isMinimized);
}
