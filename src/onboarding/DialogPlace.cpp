/*
 * Moves the dialog around this content and scales its title and buttons, anew in each LateFrame,
 * and puts both back in Disabled. Without a popup among the parents, neither does anything.
 */
#include "onboarding/DialogPlace.h"

#include <algorithm>

#include "engine/ui/Rectangle.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(DialogPlace, _offset, _partScale);

static Ref<Rectangle> WindowOf(const DialogPlace& content) {
    auto popup = content.Object().GetComponentInParents<UIPopupWindow>(true);
    return popup ? popup->Object().FindChild("_window")->GetComponent<Rectangle>() : nullptr;
}

static void ScaleParts(const Rectangle& window, float scale) {
    for (const char* part : {"_titleBackground", "Buttons"})
        window.Object().FindChild(part)->Transform().SetLocalScale({scale, scale, 1});
}

void DialogPlace::LateFrame() {
    constexpr float Margin = 24;
    if (Ref<Rectangle> window = WindowOf(*this)) {
        // The free space on one side of the centred window, less the margin. With a parent 1900
        // wide and a window 1000 wide it is 450 - 24 = 426, so an x offset of 500 becomes 426. A
        // window too wide for its parent gives a negative room, which counts as 0.
        const float room =
            (Rectangle::Of(window->Object().Parent()->Transform()).Width() - window->Width()) / 2 - Margin;
        ScaleParts(*window, _partScale);
        window->SetAnchoredPosition({std::min(_offset.x, std::max(room, 0.f)), _offset.y});
    }
}

void DialogPlace::Disabled() {
    if (Ref<Rectangle> window = WindowOf(*this)) {
        ScaleParts(*window, 1);
        window->SetAnchoredPosition({});
    }
}
