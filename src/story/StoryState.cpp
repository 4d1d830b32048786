#include "story/StoryState.h"

DESCRIBE(StoryState) {}
