#pragma once

#include "engine/Component.h"
#include "engine/ui/UiEvents.h"

class Button;

// Whoever sweeps over its object turns the page, as the two buttons for it do.
class PageSwipe : public Component, public DragHandler, public EndDragHandler {
    DESCRIBED(PageSwipe, Component)

public:
    void OnDrag(PointerEvent&) override {}
    void OnEndDrag(PointerEvent& event) override;

private:
    Ref<Button> _previous;
    Ref<Button> _next;
};
