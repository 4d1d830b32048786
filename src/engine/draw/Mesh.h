#pragma once

#include <cstdint>
#include <vector>

#include "engine/Asset.h"

struct MeshVertex {
    Vector3 Position;
    Vector2 TexturePoint;
    Colour Tint;
    Vector3 Normal{0, 0, -1};
};

// A surface of triangles. Front sides are clockwise, as seen by the camera; both sides are drawn.
class Mesh : public LoadedAsset {
    DESCRIBED(Mesh, LoadedAsset)

public:
    Mesh() = default;
    Mesh(std::vector<MeshVertex> vertices, std::vector<uint16_t> triangles);

    const std::vector<MeshVertex>& Vertices() const { return _vertices; }
    const std::vector<uint16_t>& Triangles() const { return _triangles; }
    const Bounds& LocalBounds() const { return _bounds; }

    // One unit wide and high, upright, facing the camera of the local player.
    static const Asset<Mesh>& Quad();
    // One unit wide and deep, lying on the ground, facing up.
    static const Asset<Mesh>& Ground();
    // A card or plate with rounded corners; its texture covers the whole rectangle.
    static Asset<Mesh> RoundedRectangle(Vector2 size, float radius);
    // The edge of such a shape around the origin, from its upper right corner to the left.
    static std::vector<Vector2> RoundedOutline(Vector2 size, float radius, int stepsACorner);

private:
    std::vector<MeshVertex> _vertices;
    std::vector<uint16_t> _triangles;
    Bounds _bounds;
};
