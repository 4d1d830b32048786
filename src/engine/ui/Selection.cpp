#include "engine/ui/Selection.h"

#include <algorithm>
#include <utility>

#include "base/ClassWide.h"
#include "base/Lists.h"
#include "engine/input/InputEvents.h"
#include "engine/input/Keyboard.h"
#include "engine/ui/UiEvents.h"

namespace {

struct State {
    Ref<SceneObject> Current;
    // Handlers of a change may ask for yet another one; the last counts.
    Ref<SceneObject> Next;
    Selection::Limit Limit;
    bool IsChanging = false;
    bool SendsNavigation = true;
    bool IsByKeyboard = false;
    bool IsBusy = false;
    bool HasUsedEscape = false;
};
ClassWide<State> state;

template <class Handler, class Event>
bool SendToCurrent(void (Handler::*handle)(Event&), Event event = {}) {
    UiEvents::Send(state->Current, handle, event);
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
    UiEvents::SendUp(state->Current, &CancelHandler::OnCancel, event);
    state->HasUsedEscape |= event.IsUsed();
}

void SendKey(const InputEvent& event) {
    if (event.Key == Key::Return || event.Key == Key::KeypadEnter) {
        if (!event.IsRepeat && UiEvents::AcceptsPress(state->Current))
            SendToCurrent(&SubmitHandler::OnSubmit);
        return;
    }
    if (event.Key == Key::Escape) {
        if (!event.IsRepeat)
            SendCancel();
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

void NoticeDevice(const InputEvent& event) {
    if (event.Kind == InputKind::MouseDown || event.Kind == InputKind::TouchChanged)
        state->IsByKeyboard = false;
    else if (event.Kind == InputKind::KeyDown &&
             (event.Key == Key::Tab || (event.Key >= Key::Left && event.Key <= Key::Down)))
        state->IsByKeyboard = true;
}

}  // namespace

Ref<SceneObject> Selection::Current() {
    return state->Current;
}

void Selection::Set(const Ref<SceneObject>& object) {
    state->Next = object;
    if (state->IsChanging || state->Current == object)
        return;
    state->IsChanging = true;
    SendToCurrent(&DeselectHandler::OnDeselect);
    state->Current = state->Next;
    state->IsChanging = false;
    SendToCurrent(&SelectHandler::OnSelect);
}

bool Selection::IsByKeyboard() {
    return state->IsByKeyboard;
}

void Selection::SetByKeyboard(bool isByKeyboard) {
    state->IsByKeyboard = isByKeyboard;
}

void Selection::SetLimit(Limit limit) {
    state->Limit = std::move(limit);
}

bool Selection::IsWithinLimit(const SceneObject& object) {
    return !state->Limit || state->Limit(object);
}

bool Selection::SendsNavigation() {
    return state->SendsNavigation;
}

void Selection::SetSendsNavigation(bool sends) {
    state->SendsNavigation = sends;
}

bool Selection::IsBusy() {
    return state->IsBusy;
}

bool Selection::HasUsedEscape() {
    return state->HasUsedEscape;
}

void Selection::SendEvents() {
    const auto& events = InputEvents::OfFrame();
    std::for_each(events.begin(), events.end(), &NoticeDevice);
    state->IsBusy = SendToCurrent(&UpdateSelectedHandler::OnUpdateSelected);
    state->HasUsedEscape = state->IsBusy && Keyboard::WentDown(Key::Escape);
    if (state->IsBusy || !state->SendsNavigation)
        return;
    for (const InputEvent& event : events) {
        if (event.Kind == InputKind::KeyDown)
            SendKey(event);
    }
}
