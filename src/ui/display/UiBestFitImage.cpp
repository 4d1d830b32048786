#include "ui/display/UiBestFitImage.h"

#include "base/Log.h"
#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"

DESCRIBE(UiBestFitImage) {}

void UiBestFitImage::FirstFrame() {
    StartRoutine(Cover());
}

Routine UiBestFitImage::Cover() {
    auto image = GetComponent<Image>();
    auto canvas = SceneObject::Find("CanvasRoot");
    if (!image || !image->Sprite() || !canvas) {
        Log::Error("UiBestFitImage is missing expected references.", Name());
        co_return;
    }
    co_await EndOfFrame();
    Vector2 size{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    if (auto scaler = canvas->GetComponent<CanvasScaler>())
        size = size / scaler->ScaleOn(size);
    Vector2 picture = image->Sprite()->Size();
    float aspect = picture.x / picture.y;
    if (aspect * size.y >= size.x)
        size.x = aspect * size.y;
    else
        size.y = size.x / aspect;
    image->Rectangle().SetSize(size);
    image->Rectangle().SetAnchoredPosition({});
}
