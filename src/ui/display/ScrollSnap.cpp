/*
 * Moves the content of a horizontal view so that the current panel comes to its place. The current
 * index links everything: a drag sets it to the nearest panel, callers set it directly, and
 * outside a drag EachFrame glides towards it. The places follow from one spacing, measured after
 * the component is enabled.
 */
#include "ui/display/ScrollSnap.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "engine/GameTime.h"
#include "engine/ui/ScrollView.h"

DESCRIBE(ScrollSnap) {
    FIELDS(ScrollRect, Content, Viewport, Panels, SnapSpeed);
    OPERATION(StartDrag);
    OPERATION(EndDrag);
    OPERATION(SetIndex);
    OPERATION(GoToIndex);
}

Routine ScrollSnap::MeasurePanels() {
    co_await EndOfFrame();
    // The first two panels stand for all. With fewer than two the spacing is not measured.
    if (Panels.size() > 1)
        _panelSpacing = std::abs(Panels[1]->AnchoredPosition().x - Panels[0]->AnchoredPosition().x);
}

void ScrollSnap::EachFrame() {
    if (_dragging) {
        _currentIndex = NearestPanel();
        return;
    }
    Vector2 place = Content->AnchoredPosition();
    // Each frame covers a share of the way that is left. At 60 frames a second and speed 15 this
    // is a quarter, so the glide slows down towards its end. For a spacing of 400, panel 2 lies at
    // -800.
    place.x = Lerp(place.x, PlaceOf(_currentIndex), GameTime::Delta() * SnapSpeed);
    Content->SetAnchoredPosition(place);
}

int ScrollSnap::NearestPanel() const {
    float middle = Viewport->Position().x;
    auto nearest = std::ranges::min_element(
        Panels, {}, [&](const Ref<Rectangle>& panel) { return std::abs(middle - panel->Position().x); });
    // An empty list gives index 0.
    return nearest == Panels.end() ? 0 : static_cast<int>(nearest - Panels.begin());
}

bool ScrollSnap::HasPanel(int index) const {
    if (index >= 0 && index < static_cast<int>(Panels.size()))
        return true;
    Log::Error("Index out of range", Name());
    return false;
}

void ScrollSnap::SetIndex(int index) {
    if (!HasPanel(index))
        return;
    Content->SetAnchoredPosition({PlaceOf(index), Content->AnchoredPosition().y});
    // Without the new index, the next frame would begin to glide back to the old panel.
    _currentIndex = index;
}

// Only the index changes here, and EachFrame does the moving. During a drag the nearest panel
// replaces it in the next frame.
void ScrollSnap::GoToIndex(int index) {
    if (HasPanel(index))
        _currentIndex = index;
}

Vector2 ScrollSnap::GetNormalizedPosition() const {
    return ScrollRect->NormalizedPosition();
}
