#pragma once

#include "base/Math.h"
#include "engine/Component.h"

// Slides its object into its place whenever it is switched on, and may let it grow or shrink to its size.
class UiElementAnimation : public Component {
    DESCRIBED(UiElementAnimation, Component)

private:
    void Created() override;
    void Enabled() override;

    float duration = 0;
    // The way that it slides until it is in its place.
    Vector2 animVector;
    float translateDelay = 0;
    // The scale that it begins with. Zero = it keeps its size.
    Vector2 scaleVector;
    float scaleDelay = 0;
    ::Curve curve;

    Vector2 _destinationPos;
    Vector2 _startPos;
    Vector3 _startScale;
};

// Swells and shrinks without end. In reserve.
class UiElementPulseScaleAnimation : public Component {
    DESCRIBED(UiElementPulseScaleAnimation, Component)

public:
    void ScaleUp();
    void ScaleDown();

private:
    void Enabled() override { ScaleUp(); }
    void Disabled() override;

    float scale = 1.25f;
};

// Turns in its plane without end. In reserve.
class UiSpin : public Component {
    DESCRIBED(UiSpin, Component)

private:
    void Enabled() override;
    void EachFrame() override;

    // Below 0 clockwise.
    float degreesPerSecond = -60;
};
