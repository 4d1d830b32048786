#pragma once

#include <span>

#include "base/Described.h"
#include "base/Enum.h"
#include "engine/draw/Mesh.h"

// Block: a box. Turned: a profile that goes round the y axis. Pillow: flat along its edges, thickest in the middle.
ENUM(SolidShape, uint8_t, Block, Turned, Pillow);

// One piece of a solid mesh. It lies on the x-z plane around its position, and takes its picture from above.
struct SolidPart {
    DESCRIBED(SolidPart)

    SolidShape shape = SolidShape::Block;
    // For a turned part it stretches the profile.
    Vector3 size{1, 1, 1};
    // Of a block: its corners as seen from above, and its upper and lower edges.
    float radius = 0;
    float bevel = 0;
    // Radius and height, from the bottom to the top.
    std::vector<Vector2> profile;
    // Up to eight sides are flat, like those of a cut stone; more look round.
    int32_t sides = 24;
    // How deep every third side is drawn in, as a share of the radius: cloth, a milled rim.
    float folds = 0;

    Vector3 position;
    Vector3 rotation;
    Colour colour;
};

// Throws std::runtime_error for a part without a surface, and for more corners than a mesh can have.
Ptr<Mesh> MakeSolid(std::span<const SolidPart> parts);
