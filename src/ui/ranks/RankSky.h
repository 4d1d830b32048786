#pragma once

#include <vector>

#include "engine/Component.h"

// The constellation of a rank in a night sky, star by star as on its badge.
class RankSky : public Component {
    DESCRIBED(RankSky, Component)

public:
    void Show(int32_t rank);

private:
    void Enabled() override { Light(); }
    void Light(float delay = 0);

    // The originals of all others.
    Ref<SceneObject> _star;
    Ref<SceneObject> _line;
    // Each star sounds as it lights up.
    bool _isHeard = false;

    int32_t _rank = -1;
    std::vector<Ref<SceneObject>> _stars;
    std::vector<Ref<SceneObject>> _lines;
};
