/*
 * Keeps the enabled lights in a shared list and adds up what they throw onto a surface. The list
 * follows the order of enabling, which decides which light is the sun.
 */
#include "engine/draw/Light.h"

#include <algorithm>
#include <vector>

#include "engine/Transform.h"

static std::vector<const Light*>& Shining() {
    static std::vector<const Light*> lights;
    return lights;
}

// The light that comes from the sky and everything around.
static constexpr float Ambient = 0.4f;

DESCRIBE(Light) {
    PROPERTIES(_colour, _intensity);
}

void Light::Enabled() {
    Shining().push_back(this);
}

void Light::Disabled() {
    std::erase(Shining(), this);
}

Colour Light::On(const Vector3& normal) {
    if (Shining().empty())
        return Colour::White;
    Colour sum{Ambient, Ambient, Ambient, 1};
    for (const Light* light : Shining()) {
        // A surface that faces a white light of intensity 1 gets 0.6 on top of the ambient 0.4, so
        // exactly 1. One turned away gets 0, not less.
        float share = (1 - Ambient) * light->_intensity * std::max(0.f, -Dot(normal, light->Transform().Forward()));
        sum.r += share * light->_colour.r;
        sum.g += share * light->_colour.g;
        sum.b += share * light->_colour.b;
    }
    return {std::min(sum.r, 1.f), std::min(sum.g, 1.f), std::min(sum.b, 1.f), 1};
}

const Light* Light::Sun() {
    return Shining().empty() ? nullptr : Shining().front();
}
