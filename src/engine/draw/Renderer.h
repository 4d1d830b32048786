#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/draw/CanvasPart.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Material.h"

// Base of components that show something in the world: meshes, sprites, lines, trails, particles. On a canvas they are
// drawn in the canvas's order, below its masks and groups. Derived classes override `Paint` and `WorldBounds`.
class Renderer : public Component, public Drawable, public CanvasPart {
    DESCRIBED(Renderer, Component)

public:
    // As content named it, shared with other users: not to be changed.
    const Asset<Material>& SharedMaterial(size_t index = 0) const;
    void SetSharedMaterial(Asset<Material> material, size_t index = 0);
    // This renderer's own copy, made at the first access; none without a material.
    Asset<Material> OwnMaterial(size_t index = 0);
    // Puts another material in place of the own one. `OwnMaterial` copies it before the first change.
    void SetOwnMaterial(Asset<Material> material, size_t index = 0) { SetSharedMaterial(std::move(material), index); }
    const std::vector<Asset<Material>>& SharedMaterials() const { return _materials; }

    // Values over those of the materials, for this renderer only. Taken over by value; an empty block removes them.
    const PropertyBlock& Properties() const { return _properties; }
    void SetProperties(PropertyBlock properties) { _properties = std::move(properties); }

    // What lies on a canvas casts none.
    bool CastsShadows() const override { return _castsShadows && !IsOnCanvas(Object()); }
    void SetCastsShadows(bool casts) { _castsShadows = casts; }

    // Right as soon as the object is active, also before the first drawing.
    Bounds WorldBounds() const override = 0;

    void Draw(DrawList& list) override;
    void DrawOn(DrawList& list, DrawStyle style, float alpha) override;
    // Set by the UI, which is built on top of this.
    inline static bool (*IsOnCanvas)(const SceneObject& object) = [](const SceneObject&) { return false; };

protected:
    void Enabled() override;
    void Disabled() override { Hide(); }

    // `style` is ready for `DrawList::Add`; it has the first material.
    virtual void Paint(DrawList& list, DrawStyle style) = 0;
    // The point whose distance from the camera decides what is drawn first: the farthest.
    virtual Vector3 SortedAt() const;

    std::vector<Asset<Material>> _materials;
    bool _castsShadows = false;

private:
    PropertyBlock _properties;
};
