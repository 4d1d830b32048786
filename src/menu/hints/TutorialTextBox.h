#pragma once

#include <string>

#include "config/modes/Doinkers.h"
#include "engine/SceneObject.h"

class LocalizeScrivenTelvo;

// What a hint says, in a box that keeps itself on the screen.
class TutorialTextBox : public Component {
    DESCRIBED(TutorialTextBox, Component)

public:
    Event<> OnBtnPressed;

    TutorialTextBoxStyle Style() const { return _textBoxStyle; }
    // False while it fades out.
    bool IsVisible() const { return _isVisible; }

    void Show(const std::string& textKey, Vector2 anchoredPosition);
    void Hide();
    void UpdateXPosition(float x);

private:
    void Created() override;
    void MoveTo(Vector2 anchoredPosition);
    Routine EnsureOnScreen();

    TutorialTextBoxStyle _textBoxStyle = TutorialTextBoxStyle::Basic;
    Ref<LocalizeScrivenTelvo> _bodyText;
    // May be none. It sits on the lower edge.
    Ref<Button> _continueBtn;

    std::string _textKey;
    bool _isVisible = false;
    RoutineHandle _clamp;
};

// Tells of a press anywhere, while it is enabled. The press still reaches what it was meant for.
class TutorialTextBoxClickDetector : public Component {
    DESCRIBED(TutorialTextBoxClickDetector, Component)

public:
    Event<> OnClickDetected;

private:
    void EachFrame() override;
};

// A part of a menu that a hint can darken and lock, or frame with light. Hints know it by the name of its object.
class TutorialVisualElement : public Component {
    DESCRIBED(TutorialVisualElement, Component)

public:
    void SetMode(TutorialVisualElementMode mode);

private:
    Ref<SceneObject> BlockerElement;
    Ref<SceneObject> HighlightElement;
};
