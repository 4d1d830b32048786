/*
 * Sizes the image once, after the end of the first frame, so a later change of the screen isn't
 * followed.
 */
#include "ui/display/UiBestFitImage.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"

DESCRIBE(UiBestFitImage) {}

Routine UiBestFitImage::Cover() {
    auto image = GetComponent<Image>();
    auto canvas = SceneObject::Find("CanvasRoot");
    if (!image || !image->Sprite() || !canvas) {
        Log::Error("UiBestFitImage is missing expected references.", Name());
        co_return;
    }
    co_await EndOfFrame();
    const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    auto scaler = canvas->GetComponent<CanvasScaler>();
    // Pixels become units of the canvas here, because the rectangle is measured in those.
    const Vector2 area = scaler ? screen / scaler->ScaleOn(screen) : screen;
    const Vector2 picture = image->Sprite()->Size();
    // The larger ratio covers both axes: a picture of 800 x 600 in an area of 1600 x 900 is
    // doubled, and 300 of its height are cut off.
    image->Rectangle().SetSize(picture * std::max(area.x / picture.x, area.y / picture.y));
    image->Rectangle().SetAnchoredPosition({});
}
