/*
 * Gives each trigger class an empty description; the classes themselves come from the macro in the
 * header.
 */
#include "ui/input/EventTriggers.h"

DESCRIBE(SubmitEventTrigger) {}
DESCRIBE(CancelEventTrigger) {}
DESCRIBE(SelectEventTrigger) {}
DESCRIBE(DeselectEventTrigger) {}
DESCRIBE(PointerEnterEventTrigger) {}
DESCRIBE(MoveEventTrigger) {}
DESCRIBE(TabLeftEventTrigger) {}
DESCRIBE(TabRightEventTrigger) {}
DESCRIBE(PageLeftEventTrigger) {}
DESCRIBE(PageRightEventTrigger) {}
