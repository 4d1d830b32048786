#include "social/quests/QuestList.h"

DESCRIBE(QuestList) {}
