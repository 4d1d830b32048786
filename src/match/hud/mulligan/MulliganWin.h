#pragma once

#include <optional>
#include <string>

#include "base/Math.h"
#include "engine/SceneObject.h"

class LocalizeScrivenTelvo;
class MinimizeToggle;

// What stands around the opening hand: who goes first, the prompt or the time that is left, and the buttons.
class MulliganWin : public Component {
    DESCRIBED(MulliganWin, Component)

public:
    Event<> OnConfirmPressed;
    Event<> OnCancelPressed;
    Event<bool> OnMinimizeChange;

    void ToggleVisible(bool isVisible);
    // In each frame. The header yields to what lies over it.
    void MakeRoomFor(const std::optional<Rect>& area);
    void SetHeader(const std::string& titleKey);
    // For a spectator, in place of the header.
    void SetWhoChooses(const std::string& text);
    // The last seconds take the prompt's place.
    void ShowTimeRemaining(int32_t seconds);
    // Offers either to redraw or to keep the hand.
    void UpdateUi(bool hasMarkedCards);
    bool IsMinimized() const;

private:
    void Created() override;
    void HandleOnMinimize(bool isMinimized);
    // False for a spectator.
    bool MayAnswer() const;
    void UpdatePrompt();

    // The buttons.
    Ref<CanvasGroup> Answers;
    Ref<LocalizeScrivenTelvo> HeaderText;
    Ref<CanvasGroup> HeaderContainer;
    Ref<SceneObject> PromptParent;
    Ref<SceneObject> QuorrinParent;
    Ref<Label> QuorrinValue;
    Ref<Image> BackgroundVignette;
    Ref<Button> ConfirmButton;
    Ref<Button> CancelButton;
    Ref<::MinimizeToggle> MinimizeToggle;
    float ToggleAlphaDuration = 0.33f;
    float MinimizeBackgroundAlpha = 0.35f;

    Colour _vignetteColour;
    bool _isVisible = false;
};
