#pragma once

#include <string>

#include "base/Math.h"
#include "engine/SceneObject.h"

class Card3D;
class LocalizeScrivenTelvo;

// A question with two buttons, at a full lane or over a card.
class DiscardWin : public Component {
    DESCRIBED(DiscardWin, Component)

public:
    Event<> OnConfirmPressed;
    Event<> OnCancelPressed;

    // Does nothing when the window is so already.
    void ToggleVisible(bool isVisible);
    void SetTextKeys(const std::string& header, const std::string& confirm, const std::string& cancel);
    Ref<LocalizeScrivenTelvo> Prompt() const { return HeaderText; }
    void UpdateUi(bool canConfirm);
    // For spectators, who only read what they say.
    void DisableButtons();

    void CreatureLanePlacement() { AnchorAt(CreatureLaneDiscardPlacement); }
    void SupportLanePlacement() { AnchorAt(SupportLaneDiscardPlacement); }
    void InitializePlacement(Card3D* focusCard, const Camera* inputCamera);

private:
    void Created() override;
    void AnchorAt(Vector2 point);

    Ref<LocalizeScrivenTelvo> HeaderText;
    Ref<LocalizeScrivenTelvo> ConfirmText;
    Ref<LocalizeScrivenTelvo> CancelText;
    Ref<Button> ConfirmButton;
    Ref<Button> CancelButton;
    Ref<Rectangle> LayoutGroup;
    bool CenterOverCard = false;
    // Fractions of the screen.
    Vector2 CreatureLaneDiscardPlacement{0.5f, 0.5f};
    Vector2 SupportLaneDiscardPlacement{0.5f, 0.5f};

    bool _isVisible = false;
};
