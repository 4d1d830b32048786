#include "ui/controls/TooltipTrigger.h"

#include "engine/input/Mouse.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Selection.h"
#include "ui/controls/TooltipManager.h"

DESCRIBE(TooltipTrigger, IsArenaRankTooltipTrigger, TooltipSettings);

void TooltipTrigger::Created() {
    if (!TooltipSettings.anchorRectTransform)
        TooltipSettings.anchorRectTransform = &Rectangle::Of(*this);
}

void TooltipTrigger::Fire(bool instant) {
    if (TooltipSettings.HasText())
        Show(Object(), instant);
}

// A control that is switched off, or only a sign.
static bool DoesNothing(const Ref<SceneObject>& object) {
    const Selectable* control = object ? object->GetComponentInParents<Selectable>().Get() : nullptr;
    return control && (!control->IsInteractable() || typeid(*control) == typeid(Selectable));
}

// Nobody has pointed at what only appears under a resting pointer.
void TooltipTrigger::OnPointerEnter(PointerEvent& event) {
    // Later, the tap itself may have switched the control off.
    _explainsTaps = event.Finger != Pointer::Mouse && DoesNothing(event.Under);
    if (event.Movement != Vector2())
        Fire(false);
    else
        _waiting = StartRoutine(FireOnceMoved());
}

Routine TooltipTrigger::FireOnceMoved() {
    co_await WaitUntil([rest = Mouse::Position()] { return Mouse::Position() != rest; });
    Fire(false);
}

// A finger that taps what does nothing learns why, and reads on without it.
void TooltipTrigger::OnPointerExit(PointerEvent& event) {
    _waiting.Stop();
    const bool isTap = event.Under && event.Under->IsOrLiesUnder(Object()) &&
                       (event.Position - event.PressPosition).Length() < Pointer::DragDistance(event.Finger);
    if (isTap && _explainsTaps)
        Fire(true);
    else
        UnFire();
}

void TooltipTrigger::UnFire() {
    if (auto manager = TooltipManager::Instance())
        manager->HideTooltip();
}

// A button that a finger holds is deselected at once, and is still pointed at.
void TooltipTrigger::OnDeselect(UiEvent&) {
    if (Selection::IsByKeyboard())
        UnFire();
}
