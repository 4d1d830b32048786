#include "onboarding/DialogPlace.h"

#include <algorithm>

#include "engine/ui/Rectangle.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(DialogPlace) {
    FIELD(_offset);
}

static Ref<Rectangle> WindowOf(const DialogPlace& content) {
    auto popup = content.Object().GetComponentInParents<UIPopupWindow>(true);
    return popup ? popup->Object().FindChild("_window")->GetComponent<Rectangle>() : nullptr;
}

void DialogPlace::LateFrame() {
    constexpr float Margin = 24;
    if (Ref<Rectangle> window = WindowOf(*this)) {
        const float room =
            (Rectangle::Of(window->Object().Parent()->Transform()).Width() - window->Width()) / 2 - Margin;
        window->SetAnchoredPosition({std::min(_offset.x, std::max(room, 0.f)), _offset.y});
    }
}

void DialogPlace::Disabled() {
    if (Ref<Rectangle> window = WindowOf(*this))
        window->SetAnchoredPosition({});
}
