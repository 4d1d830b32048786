/*
 * Keeps the list of active cameras and does the arithmetic between world, view and screen. Enabled
 * and Disabled maintain the list, which Main searches and All sorts. Conversions go through
 * HalfHeight and Aspect, as the projection does, so what is drawn and what is computed from a
 * screen point agree.
 */
#include "engine/draw/Camera.h"

#include <cmath>
#include <numbers>

#include "base/Lists.h"
#include "base/StableSort.h"
#include "engine/SceneObject.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"

// The fixed aspect and the target are not among the described fields.
DESCRIBE(Camera) {
    FIELD_AS("orthographic", _isOrthographic);
    PROPERTIES(_orthographicSize, _fieldOfView, _nearPlane, _farPlane, _layers, _layerMask, _order, _clear, _background,
               _sortsByViewDepth);
}

static std::vector<Camera*>& ActiveCameras() {
    static std::vector<Camera*> cameras;
    return cameras;
}

ClassWide<Event<Camera&>> Camera::OnBeforeDraw;

void Camera::Enabled() {
    ActiveCameras().push_back(this);
}

void Camera::Disabled() {
    std::erase(ActiveCameras(), this);
}

Ref<Camera> Camera::Main() {
    return Lists::FindIf(ActiveCameras(), [](Camera* camera) { return camera->Object().Tag() == "MainCamera"; });
}

std::vector<Ref<Camera>> Camera::All() {
    // Sorts a copy; the list itself stays in the order of enabling, on which Main relies.
    std::vector<Ref<Camera>> cameras(ActiveCameras().begin(), ActiveCameras().end());
    StableSort(cameras, [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->_order < b->_order; });
    return cameras;
}

void Camera::DrawNow() {
    Drawing::DrawCamera(*this);
}

// Names are looked up at each call, and unknown ones are skipped. Layers 0 and 5 give 33.
uint32_t Camera::LayerMask() const {
    if (_layers.empty())
        return _layerMask;
    uint32_t mask = 0;
    for (const std::string& name : _layers) {
        if (int layer = Layers::Find(name); layer >= 0)
            mask |= 1u << layer;
    }
    return mask;
}

void Camera::SetLayerMask(uint32_t mask) {
    // Names would otherwise go on overruling the mask.
    _layers.clear();
    _layerMask = mask;
}

Vector2 Camera::PixelSize() const {
    return _target ? _target->Size()
                   : Vector2{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
}

float Camera::Aspect() const {
    if (_aspect > 0)
        return _aspect;
    Vector2 size = PixelSize();
    // A target without height gives 1 instead of a division by zero.
    return size.y > 0 ? size.x / size.y : 1;
}

Matrix4 Camera::WorldToCamera() const {
    // Takes scale 1, so that a scaled object doesn't distort the view.
    return Matrix4::FromPose(Transform().Position(), Transform().Rotation(), Vector3::One).Inverse();
}

// Half the height of the view at this depth.
float Camera::HalfHeight(float depth) const {
    // Dividing by 360 gives half the angle in radians: 60 degrees at depth 10 make about 5.77.
    return _isOrthographic ? _orthographicSize : depth * std::tan(_fieldOfView * std::numbers::pi_v<float> / 360);
}

Matrix4 Camera::Projection() const {
    float range = _farPlane - _nearPlane, height = HalfHeight(1);
    Matrix4 projection;
    float* m = projection.m;
    m[0] = 1 / (height * Aspect());
    m[5] = 1 / height;
    if (_isOrthographic) {
        m[10] = 2 / range;
        m[14] = -(_farPlane + _nearPlane) / range;
    } else {
        // Puts the depth into w, by which the graphics device divides. The near plane then lands
        // at -1 and the far plane at 1, as in the orthographic case.
        m[10] = (_farPlane + _nearPlane) / range;
        m[11] = 1;
        m[14] = -2 * _farPlane * _nearPlane / range;
        m[15] = 0;
    }
    return projection;
}

Vector3 Camera::WorldToView(const Vector3& world) const {
    Vector3 seen = WorldToCamera().TransformPoint(world);
    float height = HalfHeight(seen.z);
    // With orthographic size 5, a point 5 above the middle gets y = 5 / 5 / 2 + 0.5 = 1.
    return {seen.x / (height * Aspect()) / 2 + 0.5f, seen.y / height / 2 + 0.5f, seen.z};
}

// Undoes WorldToView; z says how deep in the view the point shall lie.
Vector3 Camera::ViewToWorld(const Vector3& view) const {
    float height = HalfHeight(view.z);
    Vector3 seen{(view.x * 2 - 1) * height * Aspect(), (view.y * 2 - 1) * height, view.z};
    return Transform().Position() + Transform().Rotation() * seen;
}

Vector3 Camera::WorldToScreen(const Vector3& world) const {
    return WorldToView(world).ScaledBy({PixelSize().x, PixelSize().y, 1});
}

Vector3 Camera::ScreenToWorld(const Vector3& screen) const {
    return ViewToWorld({screen.x / PixelSize().x, screen.y / PixelSize().y, screen.z});
}

Ray Camera::ScreenToRay(Vector2 screen) const {
    // Two points at different depths serve both kinds of camera: orthographic rays come out
    // parallel. The ray starts on the near plane, not at the camera.
    Vector3 near = ScreenToWorld(Vector3(screen, _nearPlane)), far = ScreenToWorld(Vector3(screen, _farPlane));
    return {near, (far - near).Normalized()};
}
