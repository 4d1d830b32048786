/*
 * Routes a pointer's events on an object to functions added at run time. The three overrides only
 * name their kind of event; Call then looks through the entries for it.
 */
#pragma once

#include <functional>
#include <vector>

#include "engine/ui/UiEvents.h"

ENUM(EventTriggerType, uint8_t, Down, Up, Click);

// Calls handlers for the pointer's events on its object, without a class of their own.
class EventTrigger : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
    DESCRIBED(EventTrigger, Component)

public:
    using Handler = std::function<void(PointerEvent&)>;
    // Handlers add up: a second one for the same event runs after the first and doesn't replace
    // it.
    void Add(EventTriggerType on, Handler handler) { _entries.push_back({on, std::move(handler)}); }

    void OnPointerDown(PointerEvent& event) override { Call(EventTriggerType::Down, event); }
    void OnPointerUp(PointerEvent& event) override { Call(EventTriggerType::Up, event); }
    void OnPointerClick(PointerEvent& event) override { Call(EventTriggerType::Click, event); }

private:
    void Call(EventTriggerType what, PointerEvent& event) const;

    struct Entry {
        EventTriggerType On;
        Handler Handle;
    };
    std::vector<Entry> _entries;
};
