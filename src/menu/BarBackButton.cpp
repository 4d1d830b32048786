#include "menu/BarBackButton.h"

#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "menu/StateMachine.h"
#include "ui/PlatformUtils.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(BarBackButton, _button);

void BarBackButton::Created() {
    _button->Object().SetName("BarBack");
    _button->Object().SetParent(&WinManager::Instance()->GetRoot("BarButtons"), Placement::KeepLocal);
    if (PlatformUtils::IsMobileLayout()) {
        // The bar is higher on phones. This button lies over that of the navigation.
        Rectangle& button = Rectangle::Of(*_button);
        button.SetSize({104, 104});
        button.SetAnchoredPosition({8, -6});
    }
    _button->OnClick.Add(this, &BarBackButton::HandleClick);
}

void BarBackButton::Enabled() {
    _button->Object().SetActive(true);
    _button->Object().SetAsLastSibling();
}

void BarBackButton::EachFrame() {
    const auto window = Object().GetComponentInParents<QuorrinWindow>();
    const bool isLeft = window && window->AnimState() == QuorrinWindow::AnimationState::FadeOut;
    // The purchase picker in front of the window is closed by the navigation's own button.
    const auto screen = StateMachine::Current();
    _button->Object().SetActive(!isLeft && !(screen && screen->IsBehindPicker()));
}

void BarBackButton::Disabled() {
    if (_button)
        _button->Object().SetActive(false);
}

void BarBackButton::Destroyed() {
    if (_button)
        SceneObject::Destroy(&_button->Object());
}

void BarBackButton::HandleClick() {
    // The button has left its window, which no longer keeps it from being pressed during an animation.
    if (Object().GetComponentInParents<CanvasGroup>()->IsInteractable())
        OnClick();
}
