#pragma once

#include <array>
#include <vector>

#include "engine/Singleton.h"
#include "menu/hints/TutorialTextBox.h"
#include "ui/windows/UiInputController.h"

// The layer on which the tutorial speaks. One box, `Confirm`, has a button and keeps the player from all else; the
// others only tell. The layer ends no hint by itself: it tells of presses, and its users decide.
class TutorialTextBoxManager : public Singleton<TutorialTextBoxManager>, public UiInputController::EscHandler {
    DESCRIBED(TutorialTextBoxManager, Component)

public:
    // A press anywhere while a box is up.
    Event<> OnClickDetected;
    Event<> OnConfirm;

    // The position is in halves of the canvas, from its middle. A style or text that is missing is a logged error.
    Ref<TutorialTextBox> ShowTextBox(TutorialTextBoxStyle style, Vector2 position, const std::string& textKey);
    void HideTextBoxByType(TutorialTextBoxStyle style);
    // Takes the id of the box's object. Never hides the confirm box.
    void HideTextBoxByInstanceId(int32_t instanceId);
    void HideAllTextBoxes();
    // True while the boxes are hidden, because the player has opened a window since.
    bool IsCovered() const;

    // The confirm box does not count.
    bool IsAnyTextboxVisible() const { return std::ranges::any_of(_pool, &TutorialTextBox::IsVisible); }
    bool IsConfirmTextboxVisible() const { return _confirmTextBox && _confirmTextBox->IsVisible(); }

    // The confirm box wants an answer: the options open over it.
    bool HandleEscape() override;
    Ref<SceneObject> EscapeFace() const override { return _background; }

private:
    void OnRegistration() override;
    // A hint waits behind whatever opens after it.
    void EachFrame() override;
    void HandleClickDetected();
    Ref<TutorialTextBox> MakeTextBox(TutorialTextBoxStyle style);
    Ref<TutorialTextBox> GetTextBox(TutorialTextBoxStyle style);
    void HidePooledBoxes(FunctionRef<bool(const TutorialTextBox&)> isMeant);
    void SetAlpha(float alpha);

    // By style.
    std::array<Asset<ObjectTemplate>, 5> _textBoxTemplates;
    // Behind the confirm box; it keeps the pointer from all else.
    Ref<SceneObject> _background;

    Ref<TutorialTextBoxClickDetector> _clickDetector;
    Ref<TutorialTextBox> _confirmTextBox;
    // All boxes but the confirm box.
    std::vector<Ref<TutorialTextBox>> _pool;
};
