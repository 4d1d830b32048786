/*
 * Keeps a range and a value, and draws both as the length of a fill and as text. The setters for
 * them only store numbers; LateFrame turns them into what is seen, in each frame.
 */
#include "ui/display/ProgressBar.h"

#include <cmath>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

DESCRIBE(ProgressBar, ProgressBG, ProgressVisual, ProgressText, Vertical, HideMaxText, _min, _max, _current);

void ProgressBar::SetMinMax(float min, float max) {
    _min = min;
    _max = max;
}

void ProgressBar::SetCurrent(float current) {
    if (current < _min)
        Log::Error(Format("Current cannot be less than min value. {0} < {1}", current, _min), Name());
    else if (current > _max)
        Log::Error(Format("Current cannot be greater than max value. {0} > {1}", current, _max), Name());
    else
        _current = current;
}

void ProgressBar::SetValue(float min, float max, float current) {
    // The range comes first, because SetCurrent checks the value against it.
    SetMinMax(min, max);
    SetCurrent(current);
}

void ProgressBar::LateFrame() {
    const Rectangle& background = ProgressBG->Rectangle();
    // A value of 30 with a maximum of 120 fills 50 of a background 200 wide. The minimum plays no
    // part here.
    float size = (Vertical ? background.Height() : background.Width()) * _current / _max;
    // A maximum of 0 makes the quotient infinite or not a number, and the fill is then empty.
    SetProgressVisualSize(std::isfinite(size) ? size : 0);
    if (ProgressText)
        ProgressText->SetText(HideMaxText ? Format("{0}", _current) : Format("{0}/{1}", _current, _max));
}

void ProgressBar::SetProgressVisualSize(float newSize) {
    ProgressVisual->Rectangle().SetSize(Vertical ? Axis::Vertical : Axis::Horizontal, newSize);
}

void ProgressBar::SetColour(const Colour& colour) {
    ProgressVisual->SetColour(colour);
}
