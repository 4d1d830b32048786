/*
 * Builds the views that lists are drawn for and answers where points of the world fall on the
 * screen. Of, OfScreen and OfShadows each fill in a matrix, and the other methods project through
 * it, so they agree on what is seen. Matrices are stored column by column, with the shift in m[12]
 * to m[14].
 */
#include "engine/draw/DrawView.h"

#include <algorithm>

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
    return view;
}

DrawView DrawView::OfScreen(Vector2 size) {
    DrawView view;
    view.Size = size;
    float* m = view.ViewProjection.m;
    // Takes 0 to the size onto -1 to 1: at a width of 800, x = 400 becomes 0. Neither side may be
    // 0.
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
    // The margin keeps a flat world from dividing by zero below.
    Vector3 reach = BoundsOf({{}, world.Extents}, toLight).Extents + Vector3::One * 0.01f;
    // Starts at the near side of the world, so depths inside it run from 0 to twice `reach.z` for
    // a direction of length 1.
    view.Position = world.Centre - direction * reach.z;
    Matrix4 flatten;
    flatten.m[0] = 1 / reach.x;
    flatten.m[5] = 1 / reach.y;
    flatten.m[10] = 1 / reach.z;
    view.ViewProjection = flatten * toLight;
    return view;
}

Vector2 DrawView::PixelsPerUnit(const Matrix4& plane, Vector2 point, float step) const {
    const Vector3 ends[] = {plane.TransformPoint(Vector3(point)), plane.TransformPoint({point.x + step, point.y}),
                            plane.TransformPoint({point.x, point.y + step})};
    // One end behind the viewer is enough to make the measured lengths meaningless.
    if (!IsFlat && std::any_of(std::begin(ends), std::end(ends), [&](const Vector3& end) { return DepthOf(end) <= 0; }))
        return {};
    Vector2 start = OnScreen(ends[0]);
    // With a step of 2, ends 30 pixels apart give 15.
    return {(OnScreen(ends[1]) - start).Length() / step, (OnScreen(ends[2]) - start).Length() / step};
}

// In clip space, without its depth.
struct Projected {
    float X, Y, W;

    Projected(const Matrix4& viewProjection, const Vector3& point) {
        const float* m = viewProjection.m;
        X = m[0] * point.x + m[4] * point.y + m[8] * point.z + m[12];
        Y = m[1] * point.x + m[5] * point.y + m[9] * point.z + m[13];
        W = m[3] * point.x + m[7] * point.y + m[11] * point.z + m[15];
    }
};

Vector2 DrawView::OnScreen(const Vector3& point) const {
    // W must not be 0; callers test the depth first where it matters.
    const Projected at(ViewProjection, point);
    return {(at.X / at.W + 1) / 2 * Size.x, (at.Y / at.W + 1) / 2 * Size.y};
}

bool DrawView::MaySee(std::span<const Vector3> points) const {
    bool beyond[4] = {true, true, true, true};
    for (const Vector3& point : points) {
        const Projected at(ViewProjection, point);
        // Comparing with W instead of dividing by it also works for points behind the viewer.
        const bool isBeyond[4] = {at.X<-at.W, at.X> at.W, at.Y<-at.W, at.Y> at.W};
        for (int edge = 0; edge < 4; ++edge)
            beyond[edge] = beyond[edge] && isBeyond[edge];
    }
    // A quad that spans the picture has corners beyond different edges and is kept. No points at
    // all count as unseen.
    return std::none_of(std::begin(beyond), std::end(beyond), [](bool all) { return all; });
}
