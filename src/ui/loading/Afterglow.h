#pragma once

#include "base/Math.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"

// The last picture of a match, in place of the loading screen's own. It darkens, and the winner's portrait glows and
// slowly grows, until the result opens out of it. What was kept lives on from one scene into the next.
class Afterglow : public Component {
    DESCRIBED(Afterglow, Component)

public:
    // Keeps what the screen shows now. The portrait is round; its place is told in pixels of the screen.
    static void Keep(Vector2 portrait, float radius);
    static bool IsKept();
    static void Forget();

    void Open();
    void Close();

private:
    void Created() override;
    void Enabled() override;
    void EachFrame() override;

    Ref<Image> _board;
    Ref<Image> _glow;
    Ref<Image> _portrait;

    Tween _opening;
};
