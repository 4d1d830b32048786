#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/Asset.h"
#include "engine/draw/Sprite.h"

// Where particles appear, and which way they go: away from the middle, or for a cone and a box upwards.
ENUM(ParticleShape, uint8_t, Sphere, Disc, Ring, Cone, Box);

// How a particle system looks. Content writes it where it is used; all copies share it, so nobody changes it. Pairs are
// the least and the most, between which each particle gets its own value. Maps tell how a value goes on over the life
// of a particle, from 0 to 1.
class ParticleEffect : public LoadedAsset {
    DESCRIBED(ParticleEffect, LoadedAsset)

public:
    // Seconds in which particles come; then it ends, or begins again.
    float Duration = 1;
    // Particles a second.
    float Rate = 0;
    // How many at once, by time.
    std::map<float, int> Bursts;
    int Most = 1000;

    ParticleShape Shape = ParticleShape::Sphere;
    // From the middle to the edge.
    Vector3 Extents;
    // Between the axis of a cone and its side, in degrees.
    float Angle = 25;

    Vector2 Life{1, 1};
    Vector2 Speed{1, 1};
    Vector2 Size{1, 1};
    std::map<float, float> SizeOverLife;
    ::Colour Colour;
    std::map<float, ::Colour> ColourOverLife;
    // Degrees, and degrees a second.
    Vector2 Rotation;
    Vector2 Spin;
    // What pulls on them, in units a second squared, and which part of their speed they lose in a second.
    Vector3 Gravity;
    float Drag = 0;
    // A particle points where it goes, and is drawn as long as its way in so many seconds.
    float Stretch = 0;
    // They lie on the ground instead of facing the camera.
    bool LiesFlat = false;

    // The pictures of a sheet are shown one after another.
    Asset<::Sprite> Picture;
    bool IsAdditive = false;
    // Higher ones are drawn later. 0 = that of the material, or over the canvas on which it lies.
    int Order = 0;
    // They stay behind when the system moves.
    bool IsInWorld = true;
    // Looks the same each time; 0 = always a little different.
    uint32_t Seed = 0;

    // The maps, read off at a time of life.
    float SizeAt(float life) const;
    const ::Colour& ColourAt(float life) const;

private:
    // Read off once for many particles.
    mutable std::vector<float> _sizes;
    mutable std::vector<::Colour> _colours;
};
