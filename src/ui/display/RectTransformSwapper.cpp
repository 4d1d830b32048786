/*
 * Remembers a rectangle's default layout and switches between it and an alternate one. The base
 * class decides when, and its subclasses decide which property is stored and set.
 */
#include "ui/display/RectTransformSwapper.h"

#include "engine/draw/Screen.h"

DESCRIBE(RectTransformSwapper, RectTrans, UseAspectRatioRangeForAlt, MinAspectRatio, MaxAspectRatio);

// The default is taken before anybody can ask for the alternate layout.
void RectTransformSwapper::Created() {
    TakeDefault();
    // Without a range the layout changes on request only, and no frame has to look at the screen.
    if (!UseAspectRatioRangeForAlt)
        SetEnabled(false);
}

void RectTransformSwapper::EachFrame() {
    // The choice is made again only when the screen changes its size, so a layout set on request
    // lasts until then.
    if (Screen::Width() == _lastScreenWidth && Screen::Height() == _lastScreenHeight)
        return;
    _lastScreenWidth = Screen::Width();
    _lastScreenHeight = Screen::Height();
    float aspect = static_cast<float>(_lastScreenWidth) / static_cast<float>(_lastScreenHeight);
    // A screen of 1920 by 1080 has 1.78, which a range from 1.7 to 2.4 takes as alternate.
    if (aspect >= MinAspectRatio && aspect <= MaxAspectRatio)
        SetToAlternate();
    else
        SetToDefault();
}

DESCRIBE(RectTransformPositionSwapper, DefaultAnchoredPosition, AlternateAnchoredPosition);

void RectTransformPositionSwapper::TakeDefault() {
    // Zero stands for a default that content leaves open.
    if (DefaultAnchoredPosition == Vector3::Zero)
        DefaultAnchoredPosition = Vector3(RectTrans->AnchoredPosition());
}

DESCRIBE(RectTransformSizeSwapper, DefaultSizeDelta, AlternateSizeDelta);

void RectTransformSizeSwapper::TakeDefault() {
    if (DefaultSizeDelta == Vector2())
        DefaultSizeDelta = RectTrans->SizeDelta();
}
