/*
 * Asks a question with a confirm and a cancel button and passes their presses on as events. It
 * stands at one of two set points for the kind of lane, or above a card when InitializePlacement
 * is called with CenterOverCard set.
 */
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
    // A running animation is stopped first, or a window reopened while it still goes out would be
    // driven by both.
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
    // Showing or hiding the confirm button changes the room that the buttons take, so the group is
    // laid out again at once.
    Layout::RebuildNow(*LayoutGroup);
}

void DiscardWin::DisableButtons() {
    ConfirmButton->SetInteractable(false);
    CancelButton->SetInteractable(false);
}

void DiscardWin::InitializePlacement(Card3D* focusCard, const Camera* inputCamera) {
    if (!CenterOverCard || !focusCard || !inputCamera)
        return;
    const Vector3 above = inputCamera->WorldToScreen(focusCard->GetRelativePosition(CardRelativeEdgePosition::Top));
    const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    // The layout is brought up to date before its size is read. The scale factor then turns canvas
    // units into pixels, the unit of the screen position.
    Layout::RebuildNow(Rectangle::Of(*this));
    const Vector2 size = Rectangle::Of(*this).Size() * Canvas::Of(Object())->ScaleFactor();
    // The anchor is a fraction of the screen, limited so that the window fits. On a screen of 1000
    // by 800, a window of 400 by 300 has its x kept from 200 to 800, so a card at 900 gives 0.8.
    // Its y is at most 500, or 0.625, as the window is taken to rise from that point.
    AnchorAt({std::max(size.x / 2, std::min(above.x, screen.x - size.x / 2)) / screen.x,
              std::min(above.y, screen.y - size.y) / screen.y});
}

void DiscardWin::AnchorAt(Vector2 point) {
    Rectangle::Of(*this).SetAnchors(point, point);
}
