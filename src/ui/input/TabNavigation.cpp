#include "ui/input/TabNavigation.h"

#include "engine/ui/Selectable.h"
#include "engine/ui/Selection.h"
#include "ui/windows/UiInputController.h"

DESCRIBE(TabNavigation) {}

void TabNavigation::EachFrame() {
    Ref<SceneObject> selected = Selection::Current();
    Ref<Selectable> control = selected ? selected->GetComponent<Selectable>() : nullptr;
    if (!control || !UiInputController::Hears(*control, Key::Tab))
        return;
    Ref<Selectable> next = control->Neighbour(MoveDirection::Right);
    if (!next)
        next = control->Neighbour(MoveDirection::Down);
    if (next)
        next->Select();
}
