#pragma once

#include "engine/Component.h"

struct Colour;

// Fills a bar and writes how far it has come.
class ProgressBar : public Component {
    DESCRIBED(ProgressBar, Component)

public:
    void SetMinMax(float min, float max);
    // A value out of range is logged, and the old one stays.
    void SetCurrent(float current);
    void SetValue(float min, float max, float current);
    // Sets the length of the fill.
    void SetProgressVisualSize(float newSize);
    // White shows the fill as painted.
    void SetColour(const Colour& colour);

private:
    void LateFrame() override;

    Ref<Image> ProgressBG;
    Ref<Image> ProgressVisual;
    // May be none.
    Ref<Label> ProgressText;
    bool Vertical = false;
    bool HideMaxText = false;

    // The lowest value allowed; the bar is empty at 0, not here.
    float _min = 0;
    float _max = 0;
    float _current = 0;
};
