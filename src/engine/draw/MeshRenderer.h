#pragma once

#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"

class MeshRenderer : public Renderer {
    DESCRIBED(MeshRenderer, Renderer)

public:
    const Asset<::Mesh>& Mesh() const { return _mesh; }
    void SetMesh(Asset<::Mesh> mesh) { _mesh = std::move(mesh); }
    const ::Colour& Colour() const { return _colour; }
    void SetColour(const ::Colour& colour) { _colour = colour; }

    Bounds WorldBounds() const override;

    // For this frame only, seen by `camera` alone; none = by every camera that draws the layer.
    static void DrawOnce(Asset<::Mesh> mesh, const Matrix4& place, Asset<Material> material, int layer,
                         const Camera* camera = nullptr, PropertyBlock properties = {});

private:
    void Paint(DrawList& list, DrawStyle style) override;

    Asset<::Mesh> _mesh;
    ::Colour _colour;
};
