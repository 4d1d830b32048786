/*
 * Draws a mesh with its renderer's materials, and also meshes that are asked for one frame at a
 * time. DrawOnce stores such a request, CollectSingleMeshes adds the fitting ones to a camera's
 * list, and the end of the frame clears them. Requests stay after collecting, so several cameras
 * can draw the same one.
 */
#include "engine/draw/MeshRenderer.h"

#include <algorithm>
#include <vector>

#include "engine/FrameSystem.h"
#include "engine/SceneObject.h"
#include "engine/draw/BoundsOf.h"
#include "engine/draw/ShownDrawables.h"

DESCRIBE(MeshRenderer) {
    PROPERTIES(_mesh, _colour);
}

Bounds MeshRenderer::WorldBounds() const {
    return BoundsOf(_mesh ? _mesh->LocalBounds() : Bounds(), Transform().WorldMatrix());
}

void MeshRenderer::Paint(DrawList& list, DrawStyle style) {
    if (!_mesh)
        return;
    // Several materials lie one over another.
    for (size_t i = 0; i < std::max<size_t>(1, _materials.size()); ++i) {
        style.Material = SharedMaterial(i).Get();
        list.Add(*_mesh, Transform().WorldMatrix(), _colour, style);
    }
}

namespace {

// Holds the mesh and material as assets, since the draw list is given only a bare pointer to the
// material.
struct SingleMesh {
    Asset<Mesh> Shape;
    Matrix4 Place;
    Asset<Material> Look;
    int Layer;
    const Camera* OnlyFor;
    PropertyBlock Properties;
};

std::vector<SingleMesh>& SingleMeshes() {
    static std::vector<SingleMesh> meshes;
    return meshes;
}

const FrameSystem forgetsSingleMeshes(FrameStep::EndOfFrame, [] { SingleMeshes().clear(); });

}  // namespace

void MeshRenderer::DrawOnce(Asset<::Mesh> mesh, const Matrix4& place, Asset<Material> material, int layer,
                            const Camera* camera, PropertyBlock properties) {
    if (mesh)
        SingleMeshes().push_back({std::move(mesh), place, std::move(material), layer, camera, std::move(properties)});
}

void CollectSingleMeshes(DrawList& list) {
    for (const SingleMesh& mesh : SingleMeshes()) {
        if (!list.Shows(mesh.Layer) || (mesh.OnlyFor && mesh.OnlyFor != list.ForCamera()))
            continue;
        // The list gets the address of `Properties` inside the vector, so no DrawOnce may make the
        // vector grow while that address is in use. The distance is measured to the mesh's origin.
        list.Add(*mesh.Shape, mesh.Place, Colour::White,
                 {.Material = mesh.Look.Get(),
                  .Properties = &mesh.Properties,
                  .Distance = list.DistanceTo(mesh.Place.TransformPoint({}))});
    }
}
