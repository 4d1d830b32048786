#include "story/StoryPickerWin.h"

DESCRIBE(StoryPickerWin) {}
