#include "social/quests/QuestEntry.h"

DESCRIBE(QuestEntry) {}
