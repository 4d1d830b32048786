#pragma once

#include <string>

#include "engine/SceneObject.h"

// Runs a text that is too long for its line sideways, without end.
class UiTickerTextAnimation : public Component {
    DESCRIBED(UiTickerTextAnimation, Component)

public:
    // A text that fits into the parent of this object stays as it is. The label that ran before gets its own text back.
    void StartTicker(const Ref<Label>& text);

private:
    // How a label looked before it became the ticker.
    struct Original {
        std::string Text;
        bool Wraps = false;
        Vector2 AnchorMin, AnchorMax, AnchoredPosition, SizeDelta;
    };

    void Disabled() override;
    Routine Run();
    void Repeat();
    void Restore();

    // In units of the canvas a second.
    float _speed = 30;

    Ref<Label> _ticker;
    // Empty while the label is unchanged.
    std::string _repeatedText;
    Original _original;
    RoutineHandle _running;
};
