#pragma once

#include <vector>

#include "engine/Component.h"
#include "ui/ranks/Ranks.h"

class RankedConstellationStar : public Component {
    DESCRIBED(RankedConstellationStar, Component)

public:
    // `Active` is the star on which the player stands.
    NESTED_ENUM(StarState, int32_t, Disabled, Enabled, Active);

    void SetState(StarState state);

private:
    Ref<SceneObject> _disableStar;
    Ref<SceneObject> _enabledStar;
    Ref<SceneObject> _activeStar;
};

// The figure of one rank, or the serpent below all ranks, with a path that lights up from star to star. The stars are
// borrowed; whoever lends them keeps their parent where this object is.
class RankedConstellation : public Component {
    DESCRIBED(RankedConstellation, Component)

public:
    using Stars = std::vector<Ref<RankedConstellationStar>>;
    static constexpr int32_t SERPENT_STAR_COUNT = 2;

    // Moves from the star that was seen to the present one. Negative stars lie in the serpent.
    void SetData(int32_t stars, int32_t starsSeen, const Stars& starPool);
    // Lights the whole path at once, for a rank that the player has left upwards.
    void ShowPass(const Stars& starPool) { SetData(LastStar(), LastStar(), starPool); }
    // Draws the figure as one line, before its stars appear.
    void Appear(float seconds);
    void UpdateConstelationImage(const Ranks::Tints& tints);
    void SetTrailsActive(bool isActive);
    // Hides the paths for a while, whatever else happens to them.
    void SetTrailsAlphaOut(bool isOut);

    bool IsAnimating() const { return _animation.IsRunning(); }
    bool HasSerpent() const { return _hasSerpent; }

private:
    int32_t LastStar() const { return static_cast<int32_t>(_points.size()) - 1; }
    int32_t Limit(int32_t star) const;
    Routine Animate(int32_t stars, int32_t starsSeen, Stars starPool);
    // Lights the path up to a place, which may lie between two stars.
    void LightPath(float place);

    // In the space of this object, from the first star on.
    std::vector<Vector2> _points;
    Ref<LineRenderer> _trail;
    Ref<LineRenderer> _trailFull;
    Ref<Image> _image;
    Ref<Image> _halo;
    bool _hasSerpent = false;

    RoutineHandle _animation;
};
