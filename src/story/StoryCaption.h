#pragma once

#include "engine/Component.h"

// What pressing a book or another tile of the stories does, as a button. The gold one is what the player came for.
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
