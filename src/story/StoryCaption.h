#pragma once

#include "engine/Component.h"

// Tells on a book or on a set of puzzles what a press on it does, and looks like a button. It is gold on the story to
// go on with, and on puzzles that the player owns.
class StoryCaption : public Component {
    DESCRIBED(StoryCaption, Component)

public:
    void SetGold(bool isGold);

private:
    Ref<SceneObject> _gold;
    Ref<Label> _label;
    Colour _plainColour;
    Colour _goldColour;
};
