/*
 * Writes the text twice into the label and shifts it to the left each frame, jumping back by one
 * copy when that has passed. What the label was like is kept from Repeat until Restore, which runs
 * before another label takes over and when the component is disabled.
 */
#include "ui/display/UiTickerTextAnimation.h"

#include "engine/GameTime.h"
#include "engine/ui/Label.h"
#include "engine/ui/Mask.h"

DESCRIBE(UiTickerTextAnimation, _speed);

// Letters come and go softly at both ends of the line.
static void FadeEnds(const SceneObject& line, float part) {
    if (const Ref<Mask> mask = line.GetComponent<Mask>())
        mask->Fades = {part, part, 0, 0};
}

void UiTickerTextAnimation::StartTicker(const Ref<Label>& text) {
    // The order matters: Restore still needs the former label in `_ticker`, and the old routine
    // must not move it any more.
    _running.Stop();
    Restore();
    _ticker = text;
    _running = StartRoutine(Run());
}

void UiTickerTextAnimation::Disabled() {
    Restore();
    // This also ends the loop in Run, should it go on once more.
    _ticker = nullptr;
}

Routine UiTickerTextAnimation::Run() {
    if (!_ticker || Object().Parent()->GetComponent<Rectangle>()->Width() >= _ticker->PreferredWidth())
        co_return;
    Repeat();
    float totalWidth = _ticker->PreferredWidth(), singleWidth = totalWidth / 2;
    for (float travelled = 0; _ticker;) {
        _ticker->Rectangle().SetInsetAndSize(RectangleEdge::Left, -travelled, totalWidth);
        co_await EndOfFrame();
        travelled += GameTime::Delta() * _speed;
        // With copies 200 wide, 201 becomes 1. The second copy then stands where the first would
        // have been, so the jump isn't seen, and the rest of 1 keeps the speed even.
        if (travelled >= singleWidth)
            travelled -= singleWidth;
    }
}

void UiTickerTextAnimation::Repeat() {
    Rectangle& rectangle = _ticker->Rectangle();
    TextFormat format = _ticker->Format();
    // Has to be taken before the first change below, since Restore puts back just these values.
    _original = {
        _ticker->Text(),      format.Wraps, rectangle.AnchorMin(), rectangle.AnchorMax(), rectangle.AnchoredPosition(),
        rectangle.SizeDelta()};
    _repeatedText = " - " + _original.Text;
    _repeatedText += _repeatedText;
    format.Wraps = false;
    _ticker->SetFormat(format);
    _ticker->SetText(_repeatedText);
    rectangle.SetLocalPosition({});
    FadeEnds(*Object().Parent(), 0.08f);
}

void UiTickerTextAnimation::Restore() {
    // Emptied at once, so that a second call, or one for a text that never had to run, changes
    // nothing.
    std::string repeated = std::exchange(_repeatedText, "");
    if (!_ticker || repeated.empty())
        return;
    FadeEnds(*Object().Parent(), 0);
    // Somebody may have given the label another text meanwhile.
    if (_ticker->Text() == repeated)
        _ticker->SetText(_original.Text);
    TextFormat format = _ticker->Format();
    format.Wraps = _original.Wraps;
    _ticker->SetFormat(format);
    Rectangle& rectangle = _ticker->Rectangle();
    rectangle.SetAnchors(_original.AnchorMin, _original.AnchorMax);
    rectangle.SetSizeDelta(_original.SizeDelta);
    rectangle.SetAnchoredPosition(_original.AnchoredPosition);
}
