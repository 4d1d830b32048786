/*
 * Keeps the one selected object and turns the key events of a frame into submit, cancel and move
 * events for it. SendEvents notes the device in use, lets the selected object take the input
 * first, and hands on single keys only if it did not and sending is switched on. The functions
 * share one state, and handlers may call Set while a change is still under way.
 */
#include "engine/ui/Selection.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/ClassWide.h"
#include "base/Lists.h"
#include "engine/input/InputEvents.h"
#include "engine/input/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiEvents.h"

namespace {

struct SelectionState {
    Ref<SceneObject> Current;
    // Handlers of a change may ask for yet another one; the last counts.
    Ref<SceneObject> Next;
    Selection::Limit Limit;
    bool IsChanging = false;
    bool SendsNavigation = true;
    bool IsByKeyboard = false;
    bool IsBusy = false;
    bool HasUsedEscape = false;
    bool HasUsedReturn = false;
    // By `Pointer::SecondsWatched`.
    std::optional<double> LastReturn;
    // The press before LastReturn, kept for further questions at the same moment.
    std::optional<double> ReturnBefore;
};
ClassWide<SelectionState> selection;

// Answers whether a handler used the event. The event is a copy, so what handlers write into it
// beyond that is lost to the caller.
template <class Handler, class Event>
bool SendToCurrent(void (Handler::*handle)(Event&), Event event = {}) {
    UiEvents::Send(selection->Current, handle, event);
    return event.IsUsed();
}

struct Arrow {
    ::Key Key;
    MoveDirection Direction;
    Vector2 Movement;
};
constexpr Arrow Arrows[] = {
    {Key::Left, MoveDirection::Left, {-1, 0}},
    {Key::Right, MoveDirection::Right, {1, 0}},
    {Key::Up, MoveDirection::Up, {0, 1}},
    {Key::Down, MoveDirection::Down, {0, -1}},
};

// Goes up to the window when the control itself has nothing to cancel.
void SendCancel() {
    UiEvent event;
    UiEvents::SendUp(selection->Current, &CancelHandler::OnCancel, event);
    // Adds up over the frame, so a second Escape that nobody uses does not wipe out the first.
    selection->HasUsedEscape |= event.IsUsed();
}

void SendKey(const InputEvent& event) {
    // Stands before the check of the limit, so Escape goes out even when the selected object lies
    // outside it. Repeats are dropped, or a held key would close one window after another.
    if (event.Key == Key::Escape) {
        if (!event.IsRepeat)
            SendCancel();
        return;
    }
    // What a window has covered since keeps the selection, but must not be pressed unseen.
    if (selection->Current && !Selection::IsWithinLimit(*selection->Current))
        return;
    if (event.Key == Key::Return || event.Key == Key::KeypadEnter) {
        // TakesReturn has to come last, because asking it records a press.
        if (!event.IsRepeat && selection->Current && Selection::TakesReturn(selection->Current))
            SendToCurrent(&SubmitHandler::OnSubmit);
        return;
    }
    const Arrow* arrow = Lists::Find(Arrows, event.Key, &Arrow::Key);
    if (!arrow)
        return;
    MoveEvent move;
    move.Direction = arrow->Direction;
    move.Movement = arrow->Movement;
    SendToCurrent(&MoveHandler::OnMove, move);
}

// Other keys, such as letters, change nothing. The range test needs the four arrows to stand side
// by side in Key, from Left to Down.
void NoticeDevice(const InputEvent& event) {
    if (event.Kind == InputKind::MouseDown || event.Kind == InputKind::TouchChanged)
        selection->IsByKeyboard = false;
    else if (event.Kind == InputKind::KeyDown &&
             (event.Key == Key::Tab || (event.Key >= Key::Left && event.Key <= Key::Down)))
        selection->IsByKeyboard = true;
}

}  // namespace

Ref<SceneObject> Selection::Current() {
    return selection->Current;
}

void Selection::Set(const Ref<SceneObject>& object) {
    // Noted before the early return, which is how a call during a change still counts. If A gives
    // way to B and A's OnDeselect asks for C, the selection goes straight to C and B hears
    // nothing.
    selection->Next = object;
    if (selection->IsChanging || selection->Current == object)
        return;
    selection->IsChanging = true;
    SendToCurrent(&DeselectHandler::OnDeselect);
    selection->Current = selection->Next;
    // Cleared before OnSelect, so that a handler which selects something else there starts a full
    // change of its own.
    selection->IsChanging = false;
    SendToCurrent(&SelectHandler::OnSelect);
}

bool Selection::IsByKeyboard() {
    return selection->IsByKeyboard;
}

void Selection::SetByKeyboard(bool isByKeyboard) {
    selection->IsByKeyboard = isByKeyboard;
}

void Selection::SetLimit(Limit limit) {
    selection->Limit = std::move(limit);
}

bool Selection::IsWithinLimit(const SceneObject& object) {
    return !selection->Limit || selection->Limit(object);
}

bool Selection::SendsNavigation() {
    return selection->SendsNavigation;
}

void Selection::SetSendsNavigation(bool sends) {
    selection->SendsNavigation = sends;
}

bool Selection::IsBusy() {
    return selection->IsBusy;
}

bool Selection::HasUsedEscape() {
    return selection->HasUsedEscape;
}

bool Selection::HasUsedReturn() {
    return selection->HasUsedReturn;
}

bool Selection::TakesReturn(const Ref<SceneObject>& object) {
    // One press may be offered to several objects, and the others must not forget that the first has taken it.
    const double now = Pointer::SecondsWatched();
    // With the last press at 3.0, a question at 3.4 compares with 3.0 and stores 3.4. A second
    // object asked at 3.4 gets 3.0 again from ReturnBefore, not its own moment. A refusal leaves
    // both times untouched.
    const std::optional<double> before = selection->LastReturn == now ? selection->ReturnBefore : selection->LastReturn;
    if (!UiEvents::AcceptsPress(object, before))
        return false;
    selection->ReturnBefore = before;
    selection->LastReturn = now;
    return true;
}

void Selection::SendEvents() {
    const auto& events = InputEvents::OfFrame();
    // The whole frame is looked through first, also when the selected object keeps the input, so
    // handlers already see the device that was used last.
    std::for_each(events.begin(), events.end(), &NoticeDevice);
    selection->IsBusy = SendToCurrent(&UpdateSelectedHandler::OnUpdateSelected);
    selection->HasUsedEscape = false;
    // Settled right after the update, from the answer just given: whether the object is still
    // selected later plays no part.
    selection->HasUsedReturn =
        selection->IsBusy && (Keyboard::WentDown(Key::Return) || Keyboard::WentDown(Key::KeypadEnter));
    if (selection->IsBusy || !selection->SendsNavigation)
        return;
    for (const InputEvent& event : events) {
        if (event.Kind == InputKind::KeyDown)
            SendKey(event);
    }
}
