#include "match/hud/prompts/DiscardWin.h"

#include "cards/Card3D.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(DiscardWin, HeaderText, ConfirmText, CancelText, ConfirmButton, CancelButton, LayoutGroup, CenterOverCard,
         CreatureLaneDiscardPlacement, SupportLaneDiscardPlacement);

void DiscardWin::Created() {
    ConfirmButton->OnClick.Add(this, [this] { OnConfirmPressed(); });
    CancelButton->OnClick.Add(this, [this] { OnCancelPressed(); });
}

void DiscardWin::ToggleVisible(bool isVisible) {
    if (std::exchange(_isVisible, isVisible) == isVisible)
        return;
    AnimationUtils::StopAnimations(*this);
    if (isVisible)
        AnimationUtils::PlayStandardInAnimation(Object());
    else
        AnimationUtils::PlayStandardOutAnimation(Object());
}

void DiscardWin::SetTextKeys(const std::string& header, const std::string& confirm, const std::string& cancel) {
    HeaderText->SetKey(header);
    ConfirmText->SetKey(confirm);
    CancelText->SetKey(cancel);
}

void DiscardWin::UpdateUi(bool canConfirm) {
    ConfirmButton->Object().SetActive(canConfirm);
    Layout::RebuildNow(*LayoutGroup);
}

void DiscardWin::DisableButtons() {
    ConfirmButton->SetInteractable(false);
    CancelButton->SetInteractable(false);
}

void DiscardWin::InitializePlacement(Card3D* focusCard, const Camera* inputCamera) {
    if (!CenterOverCard || !focusCard || !inputCamera)
        return;
    const Vector3 top = focusCard->GetRelativePosition(CardRelativeEdgePosition::Top);
    const Vector2 above(inputCamera->WorldToScreen(top));
    const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const Vector2 size = Rectangle::Of(*this).Size() * Canvas::Of(Object())->ScaleFactor();
    // Beyond the lanes are the match log and the button that ends the turn.
    constexpr float EndOfLanes = 19;
    const float left = inputCamera->WorldToScreen({-EndOfLanes, top.y, top.z}).x;
    const float right = inputCamera->WorldToScreen({EndOfLanes, top.y, top.z}).x;
    AnchorAt({std::max(left + (size.x / 2), std::min(above.x, right - (size.x / 2))) / screen.x,
              std::min(above.y, screen.y - size.y) / screen.y});
}

void DiscardWin::AnchorAt(Vector2 point) {
    Rectangle::Of(*this).SetAnchors(point, point);
}
