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

// True for a control that is switched off, and for a mere sign.
static bool DoesNothing(const Ref<SceneObject>& object) {
    const Selectable* control = object ? object->GetComponentInParents<Selectable>().Get() : nullptr;
    return control && (!control->IsInteractable() || typeid(*control) == typeid(Selectable));
}

// A control that appears under a resting pointer wasn't pointed at, so its tooltip waits for the first movement.
void TooltipTrigger::OnPointerEnter(PointerEvent& event) {
    // Has to be found out now: when the finger is lifted, its tap may have switched the control off.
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

// A finger that taps a control without effect is told why by the tooltip, which then stays.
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

// A button that a finger holds is deselected at once, although the finger still points at it.
void TooltipTrigger::OnDeselect(UiEvent&) {
    if (Selection::IsByKeyboard())
        UnFire();
}
