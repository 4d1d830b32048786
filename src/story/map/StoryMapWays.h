#pragma once

#include <vector>

#include "engine/Component.h"
#include "services/features/progress/StoryPlace.h"

// The ways over a map, from each event to those that it opens: golden as far as the player has come.
class StoryMapWays : public Component {
    DESCRIBED(StoryMapWays, Component)

public:
    // `positions` are those of the chapter's events on the map, in the order of the chapter.
    void Show(const StoryPlace& chapter, const std::vector<Vector2>& positions);

private:
    void Lay(Vector2 from, Vector2 to, const Colour& colour);

    // The template of all steps.
    Ref<SpriteRenderer> _step;
    Colour _walkedColour;
    Colour _futureColour;

    std::vector<Ref<SpriteRenderer>> _steps;
    size_t _usedSteps = 0;
};
