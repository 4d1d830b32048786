#pragma once

#include <cstdint>
#include <map>

#include "engine/Asset.h"
#include "engine/draw/Sprite.h"

// Where particles appear and which way they go: from the middle outwards, upwards within an angle, or along y.
ENUM(ParticleShape, uint8_t, Point, Sphere, Disc, Ring, Cone, Box);

// How a particle system looks. Written where it is used; all copies share it. Pairs are the least and the most, from
// which each particle gets its own value. Maps tell how a value goes on over the life of a particle, from 0 to 1.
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

    ParticleShape Shape = ParticleShape::Point;
    // Half the extents of the shape.
    Vector3 Extents;
    // How far a cone opens, in degrees from its axis.
    float Angle = 25;

    Vector2 Life{1, 1};
    Vector2 Speed{1, 1};
    Vector2 Size{1, 1};
    std::map<float, float> SizeOverLife;
    Colour Tint;
    std::map<float, Colour> TintOverLife;
    // Degrees, and degrees a second.
    Vector2 Rotation;
    Vector2 Spin;
    // What pulls on them, in units a second squared, and how much of their speed they lose in a second.
    Vector3 Gravity;
    float Drag = 0;
    // Seconds of its way that a particle is drawn long; it then points where it goes.
    float Stretch = 0;

    Asset<::Sprite> Sprite;
    // Columns and rows of a sprite that holds several pictures, shown one after another.
    Vector2 Sheet{1, 1};
    bool IsAdditive = false;
    // They stay behind when the system moves.
    bool IsInWorld = true;
    // The same look each time; 0 = another one.
    uint32_t Seed = 0;
};
