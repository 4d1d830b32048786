#pragma once

#include "engine/Component.h"

// Sunlight along its object's forward axis. Only surfaces with a lit shader show it.
class Light : public Component {
    DESCRIBED(Light, Component)

public:
    // What all lights together throw onto a surface that faces along `normal`; full light where there are none.
    static Colour On(const Vector3& normal);
    // The light that throws shadows: the first one that is on. None without any.
    static const Light* Sun();

protected:
    void Enabled() override;
    void Disabled() override;

private:
    Colour _colour;
    float _intensity = 1;
};
