/*
 * Makes ten component classes from one macro, each of which joins Component to one handler
 * interface. The event is passed on by reference, so the sender sees what a handler changes in it.
 * There is one handler per component, and setting another replaces it.
 */
#pragma once

#include <functional>

#include "ui/input/QuorrinEvents.h"

// Each calls its handler, if it has one, when the event reaches its object, so that a screen needs no class for that.
#define EVENT_TRIGGER(name, handlerClass, operation, event) \
    class name : public Component, public handlerClass {    \
        DESCRIBED(name, Component)                          \
                                                            \
    public:                                                 \
        std::function<void(event&)> Handler;                \
                                                            \
        void operation(event& data) override {              \
            if (Handler)                                    \
                Handler(data);                              \
        }                                                   \
    }

// The semicolon ends the class, as the macro leaves it out.
EVENT_TRIGGER(SubmitEventTrigger, SubmitHandler, OnSubmit, UiEvent);
EVENT_TRIGGER(CancelEventTrigger, CancelHandler, OnCancel, UiEvent);
EVENT_TRIGGER(SelectEventTrigger, SelectHandler, OnSelect, UiEvent);
EVENT_TRIGGER(DeselectEventTrigger, DeselectHandler, OnDeselect, UiEvent);
// The last argument must be the type that the method of the interface takes, or `override` doesn't
// compile.
EVENT_TRIGGER(PointerEnterEventTrigger, PointerEnterHandler, OnPointerEnter, PointerEvent);
EVENT_TRIGGER(MoveEventTrigger, MoveHandler, OnMove, MoveEvent);
EVENT_TRIGGER(TabLeftEventTrigger, ITabLeftHandler, OnTabLeft, UiEvent);
EVENT_TRIGGER(TabRightEventTrigger, ITabRightHandler, OnTabRight, UiEvent);
EVENT_TRIGGER(PageLeftEventTrigger, IPageLeftHandler, OnPageLeft, UiEvent);
EVENT_TRIGGER(PageRightEventTrigger, IPageRightHandler, OnPageRight, UiEvent);

#undef EVENT_TRIGGER
