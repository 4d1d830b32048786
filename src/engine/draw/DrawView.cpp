#include "engine/draw/DrawView.h"

#include <algorithm>
#include <numbers>

#include "engine/Transform.h"
#include "engine/draw/BoundsOf.h"
#include "engine/draw/Camera.h"

DrawView DrawView::Of(const Camera& camera) {
    DrawView view;
    view.ForCamera = &camera;
    view.ViewProjection = camera.ViewProjection();
    view.Position = camera.Transform().Position();
    view.Forward = camera.Transform().Forward();
    view.Size = camera.PixelSize();
    view.LayerMask = camera.LayerMask();
    view.IsFlat = camera.IsOrthographic();
    view.SortsByDepth = camera.IsOrthographic() || camera.SortsByViewDepth();
    float halfHeight =
        view.IsFlat ? camera.OrthographicSize() : std::tan(camera.FieldOfView() * std::numbers::pi_v<float> / 360);
    view.Scale = view.Size.y / (2 * std::max(halfHeight, 1e-6f));
    return view;
}

DrawView DrawView::OfScreen(Vector2 size) {
    DrawView view;
    view.Size = size;
    float* m = view.ViewProjection.m;
    m[0] = 2 / size.x;
    m[5] = 2 / size.y;
    m[10] = 0;
    m[12] = m[13] = -1;
    return view;
}

DrawView DrawView::OfShadows(const Vector3& direction, const Bounds& world, Vector2 size) {
    DrawView view;
    view.IsShadow = true;
    view.Size = size;
    view.Forward = direction;
    Quaternion turn = Quaternion::LookRotation(direction);
    Matrix4 toLight = Matrix4::FromPose(world.Centre, turn, Vector3::One).Inverse();
    Vector3 reach = BoundsOf({{}, world.Extents}, toLight).Extents + Vector3::One * 0.01f;
    view.Position = world.Centre - direction * reach.z;
    view.Scale = size.y / (2 * reach.y);
    Matrix4 flatten;
    flatten.m[0] = 1 / reach.x;
    flatten.m[5] = 1 / reach.y;
    flatten.m[10] = 1 / reach.z;
    view.ViewProjection = flatten * toLight;
    return view;
}

float DrawView::PixelsPerUnit(const Vector3& point) const {
    constexpr float Nearest = 0.01f;
    return IsFlat ? Scale : Scale / std::max(DepthOf(point), Nearest);
}

Vector2 DrawView::PixelsPerUnit(const Matrix4& plane, Vector2 point, float step) const {
    const Vector3 ends[] = {plane.TransformPoint(Vector3(point)), plane.TransformPoint({point.x + step, point.y}),
                            plane.TransformPoint({point.x, point.y + step})};
    if (!IsFlat && std::any_of(std::begin(ends), std::end(ends), [&](const Vector3& end) { return DepthOf(end) <= 0; }))
        return {};
    Vector2 start = OnScreen(ends[0]);
    return {(OnScreen(ends[1]) - start).Length() / step, (OnScreen(ends[2]) - start).Length() / step};
}

Vector2 DrawView::OnScreen(const Vector3& point) const {
    const float* m = ViewProjection.m;
    float w = m[3] * point.x + m[7] * point.y + m[11] * point.z + m[15];
    float x = m[0] * point.x + m[4] * point.y + m[8] * point.z + m[12];
    float y = m[1] * point.x + m[5] * point.y + m[9] * point.z + m[13];
    return {(x / w + 1) / 2 * Size.x, (y / w + 1) / 2 * Size.y};
}

bool DrawView::MaySee(std::span<const Vector3> points) const {
    const float* m = ViewProjection.m;
    bool beyond[4] = {true, true, true, true};
    for (const Vector3& point : points) {
        float w = m[3] * point.x + m[7] * point.y + m[11] * point.z + m[15];
        float x = m[0] * point.x + m[4] * point.y + m[8] * point.z + m[12];
        float y = m[1] * point.x + m[5] * point.y + m[9] * point.z + m[13];
        const bool isBeyond[4] = {x<-w, x> w, y<-w, y> w};
        for (int edge = 0; edge < 4; ++edge)
            beyond[edge] = beyond[edge] && isBeyond[edge];
    }
    return std::none_of(std::begin(beyond), std::end(beyond), [](bool all) { return all; });
}
