#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

// The choice of a story.
// STAND-IN
class StoryPickerWin : public Component {
    DESCRIBED(StoryPickerWin, Component)

public:
    NESTED_ENUM(DisplayMode, int32_t, ShowAll, ShowAllButPuzzles, ShowPuzzlesOnly);

    Event<int32_t> OnStoryPicked;

    void SetDisplayMode(DisplayMode) {}
};
