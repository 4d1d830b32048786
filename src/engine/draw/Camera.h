#pragma once

#include <string>
#include <vector>

#include "base/ClassWide.h"
#include "engine/Component.h"
#include "engine/draw/Layers.h"
#include "engine/draw/Texture.h"

ENUM(CameraClear, uint8_t, Colour, DepthOnly, Nothing);

// Draws the layers that it sees, onto the screen or into a texture. Screen points are pixels from the lower left.
class Camera : public Component {
    DESCRIBED(Camera, Component)

public:
    // The first active one tagged "MainCamera"; none when there is none.
    static Ref<Camera> Main();
    // Active ones in the order in which they draw.
    static std::vector<Ref<Camera>> All();
    // Runs before each camera draws.
    static ClassWide<Event<Camera&>> OnBeforeDraw;

    bool IsOrthographic() const { return _isOrthographic; }
    void SetOrthographic(bool orthographic) { _isOrthographic = orthographic; }
    // Half the height of the view, in units.
    float OrthographicSize() const { return _orthographicSize; }
    void SetOrthographicSize(float size) { _orthographicSize = size; }
    // From the lower to the upper edge, in degrees.
    float FieldOfView() const { return _fieldOfView; }
    void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
    float NearPlane() const { return _nearPlane; }
    float FarPlane() const { return _farPlane; }
    void SetFarPlane(float distance) { _farPlane = distance; }
    // Width by height; that of what it draws on unless set.
    float Aspect() const;
    void SetAspect(float aspect) { _aspect = aspect; }
    void ResetAspect() { _aspect = 0; }

    uint32_t LayerMask() const;
    void SetLayerMask(uint32_t mask);
    // Cameras with higher numbers draw later, over the others.
    int Order() const { return _order; }
    void SetOrder(int order) { _order = order; }
    CameraClear Clear() const { return _clear; }
    void SetClear(CameraClear clear) { _clear = clear; }
    const Colour& Background() const { return _background; }
    void SetBackground(const Colour& colour) { _background = colour; }
    // None = the screen.
    const Asset<Texture>& Target() const { return _target; }
    void SetTarget(Asset<Texture> target) { _target = std::move(target); }
    // Order transparent objects by their depth in the view instead of their distance from the camera.
    bool SortsByViewDepth() const { return _sortsByViewDepth; }
    void SetSortsByViewDepth(bool byDepth) { _sortsByViewDepth = byDepth; }

    // Draws at once, also when disabled; for single pictures into a texture.
    void DrawNow();

    Vector2 PixelSize() const;
    // From the world to the camera's space, x right, y up, z into the picture; and on to clip space.
    Matrix4 WorldToCamera() const;
    Matrix4 Projection() const;
    Matrix4 ViewProjection() const { return Projection() * WorldToCamera(); }

    // z of a screen or view point is its distance from the camera along the view. View points go from (0, 0) to (1, 1).
    Vector3 WorldToScreen(const Vector3& world) const;
    Vector3 ScreenToWorld(const Vector3& screen) const;
    Ray ScreenToRay(Vector2 screen) const;
    Vector3 WorldToView(const Vector3& world) const;
    Vector3 ViewToWorld(const Vector3& view) const;

protected:
    void Enabled() override;
    void Disabled() override;

private:
    float HalfHeight(float depth) const;

    bool _isOrthographic = false;
    float _orthographicSize = 5;
    float _fieldOfView = 60;
    float _nearPlane = 0.3f;
    float _farPlane = 1000;
    float _aspect = 0;
    // Content names layers. As long as there are names, they count instead of the mask.
    std::vector<std::string> _layers;
    uint32_t _layerMask = Layers::All;
    int _order = 0;
    CameraClear _clear = CameraClear::Colour;
    Colour _background = Colour::Black;
    Asset<Texture> _target;
    bool _sortsByViewDepth = false;
};
