/*
 * Registers the abstract quest list, which has no described fields.
 */
#include "menu/overlay/QuestDock.h"

DESCRIBE(QuestDock) {}
