/*
 * Shows the text of a hint in a box, moves the box back inside its layer, and contains two
 * helpers: one that reports presses and one that switches the blocker and highlight of a menu
 * element. Showing a box or changing its x position goes through `MoveTo`, which places it at once
 * and starts a routine that corrects the place when the layout is known.
 */
#include "menu/hints/TutorialTextBox.h"

#include "engine/input/Touches.h"
#include "engine/ui/Button.h"
#include "engine/ui/Rectangle.h"
#include "services/core/Analytics.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/FirstLook.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UiInputController.h"

constexpr float EdgePadding_ = 20;

// Keeps a box within its layer along one axis. One that is too large keeps to the upper edge, or to the right one.
static float KeptInside(float middle, float below, float above, float reach) {
    // With reach 500 and 100 on either side of the middle, a middle of 450 would end at 550 and
    // becomes 400, while -450 becomes -400. The origin is the middle of the layer.
    return middle + above > reach ? reach - above : std::max(middle, below - reach);
}

DESCRIBE(TutorialTextBox, _textBoxStyle, _bodyText, _continueBtn);

void TutorialTextBox::Created() {
    if (!_continueBtn)
        return;
    _continueBtn->OnClick.Add(this, [this] { OnBtnPressed(); });
    if (PlatformUtils::IsGamepadAllowed())
        _continueBtn->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetKey("common.dialog.next.gamepad");
}

void TutorialTextBox::Show(const std::string& textKey, Vector2 anchoredPosition) {
    _textKey = textKey;
    _isVisible = true;
    AnimationUtils::PlayStandardInAnimation(Object());
    _bodyText->SetKey(textKey);
    // The next text may come while the last one still fades out.
    if (_continueBtn)
        _continueBtn->GetComponent<FirstLook>()->Await();
    Analytics::Report(Analytics::EventType::TutorialTextBoxShow, textKey);
    MoveTo(anchoredPosition);
}

void TutorialTextBox::Hide() {
    Analytics::Report(Analytics::EventType::TutorialTextBoxHide, _textKey);
    // The exchange lets the out animation start once for each `Show`, however often the box is
    // hidden.
    if (std::exchange(_isVisible, false))
        AnimationUtils::PlayStandardOutAnimation(Object());
}

void TutorialTextBox::UpdateXPosition(float x) {
    if (_isVisible)
        MoveTo({x, Rectangle::Of(*this).AnchoredPosition().y});
}

void TutorialTextBox::MoveTo(Vector2 anchoredPosition) {
    Rectangle::Of(*this).SetAnchoredPosition(anchoredPosition);
    // Stops a correction that is still waiting from an earlier move, so that one routine at a time
    // adjusts the box.
    _clamp.Stop();
    _clamp = StartRoutine(EnsureOnScreen());
}

Routine TutorialTextBox::EnsureOnScreen() {
    // A new box has its text only after its first frame. It is still fading in then.
    co_await NextFrame();
    co_await EndOfFrame();
    Rectangle& box = Rectangle::Of(*this);
    // The box is still growing, so the scale that it will have counts.
    const Vector3 scale = AnimationUtils::GetDefaultScale(Object());
    const Vector2 half(box.Width() * scale.x / 2, box.Height() * scale.y / 2);
    // The button sits across the lower edge, so half its height sticks out below the box. It is
    // added to the lower side alone; a box without a button adds 0.
    const float button = _continueBtn ? Rectangle::Of(*_continueBtn).Height() * scale.y / 2 : 0;
    const Vector2 reach =
        Rectangle::Of(Object().Parent()->Transform()).Size() / 2 - Vector2(EdgePadding_, EdgePadding_);
    const Vector2 wanted = box.AnchoredPosition();
    box.SetAnchoredPosition(
        {KeptInside(wanted.x, half.x, half.x, reach.x), KeptInside(wanted.y, half.y + button, half.y, reach.y)});
}

DESCRIBE(TutorialTextBoxClickDetector) {}

void TutorialTextBoxClickDetector::EachFrame() {
    using enum MouseButton;
    // A finger that joins one already held down does not count as a press. If the first touch
    // began in this same frame, the press still counts. Gamepad actions are not affected by this.
    const bool isSecondFinger = Touches::Count() > 1 && Touches::All().front().Phase != TouchPhase::Began;
    if ((!isSecondFinger && UiInputController::HearsPress(*this, {Left, Right, Fourth})) ||
        GamepadInputManager::Instance().GetAnyActionThisFrame())
        OnClickDetected();
}

DESCRIBE(TutorialVisualElement, BlockerElement, HighlightElement);

void TutorialVisualElement::SetMode(TutorialVisualElementMode mode) {
    // Each part fades in for its own mode and otherwise fades out if it is active. For `Blocker`,
    // the blocker comes in and a lit highlight fades away; for `None`, active parts vanish at
    // once, without a fade.
    auto show = [mode](SceneObject& element, TutorialVisualElementMode itsMode) {
        if (mode == itsMode)
            AnimationUtils::PlayFadeInAnimation(element);
        else if (element.IsActiveSelf())
            AnimationUtils::PlayFadeOutAnimation(element, {.Immediate = mode == TutorialVisualElementMode::None});
    };
    show(*BlockerElement, TutorialVisualElementMode::Blocker);
    show(*HighlightElement, TutorialVisualElementMode::Highlight);
}
