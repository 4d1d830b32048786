/*
 * Waits, in a routine of the shown component, for a left click or a new touch that neither the UI
 * nor a collider takes. The end of that routine is the whole signal: HasCome and Or only ask
 * whether it still runs.
 */
#include "ui/windows/IdlePress.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/input/InputEvents.h"
#include "engine/input/MouseOnColliders.h"
#include "engine/ui/Pointer.h"
#include "ui/windows/UiInputController.h"

static bool IsTaken(const InputEvent& press) {
    const Pointer::Hit hit = Pointer::HitByPress(press.Position, press.Kind == InputKind::TouchChanged);
    // A UI object under the press decides alone, even if it takes nothing; colliders are asked
    // only where no UI was hit.
    return hit.Object ? Pointer::TakerOf(hit) != nullptr : MouseOnColliders::TakerAt(press.Position) != nullptr;
}

static bool IsIdle(const InputEvent& event) {
    const bool isPress = (event.Kind == InputKind::MouseDown && event.Button == MouseButton::Left) ||
                         (event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began);
    return isPress && !IsTaken(event);
}

static Routine Listen(Ref<Component> shown) {
    // The press that has led into the pause must not end it.
    co_await NextFrame();
    co_await WaitUntil([shown] {
        return UiInputController::HearsPress(*shown) && std::ranges::any_of(InputEvents::OfFrame(), &IsIdle);
    });
}

IdlePress::IdlePress(Component& shown) : _listening(shown.StartRoutine(Listen(&shown))) {}

RoutineWait IdlePress::Or(std::function<bool()> isOver) const {
    // Holds a copy of the handle instead of `this`, so the condition doesn't point into the
    // IdlePress.
    return WaitUntil(
        [listening = _listening, isOver = std::move(isOver)] { return !listening.IsRunning() || isOver(); });
}
