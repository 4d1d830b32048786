/*
 * Runs the handlers added for one kind of event, in the order of their adding.
 */
#include "engine/ui/EventTrigger.h"

DESCRIBE(EventTrigger) {}

void EventTrigger::Call(EventTriggerType what, PointerEvent& event) const {
    // Handlers may add others.
    auto entries = _entries;
    for (const Entry& entry : entries) {
        if (entry.On == what)
            entry.Handle(event);
    }
}
