#pragma once

#include <vector>

#include "engine/SceneObject.h"
#include "engine/ui/UiEvents.h"

// Lets a horizontal view of equally spaced panels come to rest on one of them. Beside the view it hears of its drags.
// In reserve.
class ScrollSnap : public Component, public BeginDragHandler, public EndDragHandler {
    DESCRIBED(ScrollSnap, Component)

public:
    // The nearest panel is the current one while the player drags.
    void StartDrag() { _dragging = true; }
    void EndDrag() { _dragging = false; }

    // Shows the panel at once.
    void SetIndex(int index);
    // Lets the view glide to the panel.
    void GoToIndex(int index);
    int CurrentIndex() const { return _currentIndex; }
    Vector2 GetNormalizedPosition() const;

    void OnBeginDrag(PointerEvent&) override { StartDrag(); }
    void OnEndDrag(PointerEvent&) override { EndDrag(); }

private:
    void Enabled() override { StartRoutine(MeasurePanels()); }
    void Disabled() override { EndDrag(); }
    void EachFrame() override;
    Routine MeasurePanels();
    bool HasPanel(int index) const;
    int NearestPanel() const;
    float PlaceOf(int index) const { return -_panelSpacing * static_cast<float>(index); }

    Ref<ScrollView> ScrollRect;
    Ref<Rectangle> Content;
    Ref<Rectangle> Viewport;
    std::vector<Ref<Rectangle>> Panels;
    float SnapSpeed = 15;

    bool _dragging = false;
    float _panelSpacing = 0;
    int _currentIndex = 0;
};
