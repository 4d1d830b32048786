#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

#include "base/Math.h"

class Camera;
class Material;
class Mesh;
class ShaderProperties;
class TextLayout;
class Texture;
class DrawBatches;
struct DrawView;
struct MeshVertex;

// Cuts off all that lies outside a rectangle somewhere in the world, seen along its normal.
struct ClipArea {
    // Bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> Corners;
    // How much of its width or height fades out towards the left, right, lower and upper edge.
    std::array<float, 4> Fades{};
};

// How something is drawn. Everything pointed to must live until the frame is drawn.
struct DrawStyle {
    // None = white.
    const ::Texture* Texture = nullptr;
    // None = the texture times the vertex colour. Such quads of any textures are drawn together.
    const ::Material* Material = nullptr;
    const ShaderProperties* Properties = nullptr;
    // Several areas cut one after another.
    std::span<const ClipArea> Clip = {};
    // 0 = the material's own. Up to 2500 with depth, above far to near.
    int Order = 0;
    // How far away this counts among others of the same order: see DrawList::DistanceTo. Equal ones keep the order in
    // which they were handed in, so a canvas gives one distance to all of its graphics.
    float Distance = 0;
    // Adds its colour to what lies behind instead of covering it.
    bool IsAdditive = false;
    // Makes all of it fainter.
    float Alpha = 1;
};

// A flat picture in the world. Corners: bottom left, top left, top right, bottom right.
struct DrawQuad {
    std::array<Vector3, 4> Corners;
    // In texture points.
    Rect Part{0, 0, 1, 1};
    Colour Tint;
};

// The corners of a rectangle in the x-y plane of `place`, in the order of a quad.
std::array<Vector3, 4> CornersOf(const Rect& rect, const Matrix4& place);

// Collects what one camera draws in one frame, then sorts it and draws what goes together in one call.
class DrawList {
public:
    explicit DrawList(const DrawView& view);
    DrawList(const DrawList&) = delete;
    ~DrawList();

    // None for what lies over all cameras: Drawing::SetOverlay.
    const Camera* ForCamera() const;
    bool Shows(int layer) const;
    float DistanceTo(const Vector3& worldPoint) const;

    void Add(const DrawQuad& quad, const DrawStyle& style);
    // Vertices in the world, three indices a triangle.
    void Add(std::span<const MeshVertex> vertices, std::span<const uint16_t> triangles, const DrawStyle& style);
    void Add(const Mesh& mesh, const Matrix4& place, const Colour& tint, const DrawStyle& style);
    // Text lies in the x-y plane of `place`, see TextLayout. It is drawn for the size that it has on the screen.
    void Add(TextLayout& text, const Matrix4& place, const Colour& tint, const DrawStyle& style);

    // Draws all of it onto the bound framebuffer, over what is there.
    void Flush();

private:
    const DrawView& _view;
    std::unique_ptr<DrawBatches> _batches;
};
