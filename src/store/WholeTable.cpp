/*
 * Widens the main camera's view on screens narrower than 16:9 and moves the table's parts to suit.
 * Enabled stores the camera's field of view and position, EachFrame works from these stored values
 * so that nothing adds up, and Disabled puts them back.
 */
#include "store/WholeTable.h"

#include <algorithm>
#include <numbers>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"

DESCRIBE(WholeTable, _hangsFromTop, _growing, _scenery, _standing);

void WholeTable::Enabled() {
    _camera = Camera::Main();
    if (!_camera)
        return;
    _fieldOfView = _camera->FieldOfView();
    _position = _camera->Transform().Position();
    // In time for this frame's picture.
    EachFrame();
}

void WholeTable::Disabled() {
    if (!_camera)
        return;
    _camera->SetFieldOfView(_fieldOfView);
    _camera->Transform().SetPosition(_position);
    _camera = nullptr;
}

void WholeTable::EachFrame() {
    constexpr float TableAspect = 16.f / 9;
    constexpr float HalfDegree = std::numbers::pi_v<float> / 360;
    if (!_camera)
        return;
    const float widening = std::max(1.f, TableAspect / _camera->Aspect());
    // The width seen grows with the tangent of the half angle. On 4:3, widening is 1.33, and 60
    // degrees become about 75.
    const float slope = std::tan(_fieldOfView * HalfDegree);
    _camera->SetFieldOfView(std::atan(slope * widening) / HalfDegree);
    if (_growing) {
        // With larger numbers, cards would lie below the buttons beside them, or leave the screen while they turn.
        constexpr float Growth = 0.6f, MostGrowth = 0.18f, WayWhenGrown = -4, WayWhenWider = 1.3f, MostRoomUsed = 0.4f;
        const float growth = std::min(Growth * (widening - 1), MostGrowth);
        const float room = std::clamp(_camera->Aspect() - TableAspect, 0.0f, MostRoomUsed);
        _growing->Transform().SetLocalScale(Vector3::One * (1 + growth));
        _growing->Transform().SetLocalPosition({growth * WayWhenGrown + room * WayWhenWider, 0, 0});
    }
    if (!_hangsFromTop)
        return;
    // Half of the added height. Moving the camera down by it keeps the upper edge in place.
    const float halfHeight = _position.y * slope, lower = halfHeight * (widening - 1);
    _camera->Transform().SetPosition(_position - Vector3(0, 0, lower));
    if (_scenery) {
        _scenery->Transform().SetLocalScale({widening, 1, widening});
        _scenery->Transform().SetLocalPosition({0, 0, (_position.z + halfHeight) * (1 - widening)});
    }
    // The lower edge moves twice: by the wider view and by the camera.
    for (const Ref<SceneObject>& thing : _standing)
        thing->Transform().SetLocalPosition({0, 0, -2 * lower});
}
