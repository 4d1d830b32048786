/*
 * Switches a caption between gold and plain by showing _gold and recolouring the label.
 */
#include "story/StoryCaption.h"

#include "engine/SceneObject.h"
#include "engine/ui/Label.h"

DESCRIBE(StoryCaption, _gold, _label, _plainColour, _goldColour);

void StoryCaption::SetGold(bool isGold) {
    _gold->SetActive(isGold);
    _label->SetColour(isGold ? _goldColour : _plainColour);
}
