/*
 * Keeps a renderer's materials and prepares its drawing. `Draw` serves objects in the world and
 * adds the distance to the camera, while `DrawOn` also takes calls with a style from elsewhere;
 * both end in the derived class's `Paint`.
 */
#include "engine/draw/Renderer.h"

#include "engine/SceneObject.h"

DESCRIBE(Renderer) {
    PROPERTIES(_materials, _castsShadows);
}

void Renderer::Enabled() {
    // A copied object starts with materials that belong to its original, which goes on changing them.
    for (auto& material : _materials) {
        // Owner 0 marks a material that belongs to no renderer; it stays shared.
        if (material && material->OwnerId() != 0 && material->OwnerId() != Id())
            material = material->CopyFor(Id());
    }
    Show();
}

const Asset<Material>& Renderer::SharedMaterial(size_t index) const {
    static const Asset<Material> none;
    return index < _materials.size() ? _materials[index] : none;
}

// Slots skipped on the way to `index` stay empty. Growing the list invalidates references that
// `SharedMaterial` returned.
void Renderer::SetSharedMaterial(Asset<Material> material, size_t index) {
    if (index >= _materials.size())
        _materials.resize(index + 1);
    _materials[index] = std::move(material);
}

Asset<Material> Renderer::OwnMaterial(size_t index) {
    if (index >= _materials.size() || !_materials[index])
        return nullptr;
    // A reference, so the copy also takes the slot and is what later drawing uses.
    auto& material = _materials[index];
    if (material->OwnerId() != Id())
        material = material->CopyFor(Id());
    return material;
}

Vector3 Renderer::SortedAt() const {
    return Transform().Position();
}

void Renderer::Draw(DrawList& list) {
    if (list.Shows(Object().Layer()) && !IsOnCanvas(Object()))
        DrawOn(list, {.Distance = list.DistanceTo(SortedAt())}, 1);
}

void Renderer::DrawOn(DrawList& list, DrawStyle style, float alpha) {
    if (alpha <= 0 || !list.Shows(Object().Layer()))
        return;
    style.Material = SharedMaterial().Get();
    // Points at the member itself, not at a copy; null when there is nothing to override.
    style.Properties = _properties.IsEmpty() ? nullptr : &_properties;
    style.Alpha = alpha;
    Paint(list, style);
}
