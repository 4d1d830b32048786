/*
 * Polls the Tab key each frame and asks the selected control for its neighbours; without a
 * selected control, or with none to the right or below, the selection stays as it is.
 */
#include "ui/input/TabNavigation.h"

#include "engine/input/Keyboard.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Selection.h"

DESCRIBE(TabNavigation) {}

void TabNavigation::EachFrame() {
    Ref<SceneObject> selected = Selection::Current();
    Ref<Selectable> control = selected ? selected->GetComponent<Selectable>() : nullptr;
    if (!control || !Keyboard::WentDown(Key::Tab))
        return;
    Ref<Selectable> next = control->Neighbour(MoveDirection::Right);
    if (!next)
        next = control->Neighbour(MoveDirection::Down);
    if (next)
        next->Select();
}
