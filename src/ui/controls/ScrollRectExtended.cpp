/*
 * Decides at the start of each drag whether this view or the objects around it get it, and keeps
 * to that in routeToParent until the drag ends.
 */
#include "ui/controls/ScrollRectExtended.h"

#include <cmath>
#include <utility>

DESCRIBE(ScrollRectExtended) {}

template <class Handler>
static void SendToParents(const ScrollRectExtended& view, void (Handler::*handle)(PointerEvent&), PointerEvent& event) {
    for (Ref<SceneObject> above = view.Object().Parent(); above; above = above->Parent())
        UiEvents::Send(above, handle, event);
}

void ScrollRectExtended::OnPrepareDrag(PointerEvent& event) {
    // The direction isn't known yet, so both sides prepare.
    SendToParents(*this, &PrepareDragHandler::OnPrepareDrag, event);
    ScrollView::OnPrepareDrag(event);
}

void ScrollRectExtended::OnBeginDrag(PointerEvent& event) {
    float sideways = std::abs(event.Movement.x), upright = std::abs(event.Movement.y);
    // In a view that moves only upright, a movement of (8, 3) goes to the parents and (3, 8) stays
    // here. Equal parts stay here too.
    routeToParent = (!MovesHorizontally() && sideways > upright) || (!MovesVertically() && sideways < upright);
    if (routeToParent)
        SendToParents(*this, &BeginDragHandler::OnBeginDrag, event);
    else
        ScrollView::OnBeginDrag(event);
}

void ScrollRectExtended::OnDrag(PointerEvent& event) {
    if (routeToParent)
        SendToParents(*this, &DragHandler::OnDrag, event);
    else
        ScrollView::OnDrag(event);
}

void ScrollRectExtended::OnEndDrag(PointerEvent& event) {
    if (std::exchange(routeToParent, false))
        SendToParents(*this, &EndDragHandler::OnEndDrag, event);
    else
        ScrollView::OnEndDrag(event);
}
