#pragma once

#include <limits>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/ui/UiEvents.h"

class LocalizeScrivenTelvo;

ENUM(EndTurnButtonState, int32_t, EndTurnButton_Disabled, EndTurnButton_Enabled, EndTurnButton_NoMoreMoves);

// The button that ends the turn, and the mark that tells that the opponent is at it.
class EndTurnControl : public Component, public PressFilter {
    DESCRIBED(EndTurnControl, Component)

public:
    // After one press, or after two when the player has asked for that.
    Event<> OnPressed;

    void Initialize();
    // Shown as disabled while the player may not act: a turn begins before its commands come.
    void SetState(EndTurnButtonState newState, bool mayAct);
    // Until the next state nothing can be pressed, whoever's turn it is.
    void Block();
    // What the button says while it cannot be pressed.
    void SetWaitingKey(const std::string& key);
    void SetWaitingCaption(const std::string& localizedText);
    // The player may act from now on.
    void BeginMainPhase();

    // Not from a hand that still hurries the opponent.
    bool AcceptsPress(std::optional<double> pressedHere) const override;

private:
    void EachFrame() override;
    // Flashes when a button that could be pressed goes dark.
    void ShowButton(EndTurnButtonState state, bool flashes);
    void HandleClick();
    void HandleTap(const PointerEvent& event);
    Routine WaitForSecondTap();
    void ScaleTo(float scale);

    Ref<Button> _button;
    Ref<LocalizeScrivenTelvo> _waitingCaption;
    Ref<Button> OpponentEndTurnButton;
    Ref<Image> OpponentEndTurnButtonIcon;
    // Enabled, disabled, no moves left.
    std::vector<Ref<Image>> EndTurnButtonSprites;
    Ref<SceneObject> EndTurnFx;
    Ref<SceneObject> NoMoreMovesFx;

    RoutineHandle _endTurnRoutine;
    // By `Pointer::SecondsWatched`.
    double _turnBegan = 0;
    double _mainPhaseBegan = std::numeric_limits<double>::infinity();
    double _lastPress = 0;
};
