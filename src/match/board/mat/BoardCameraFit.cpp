#include "match/board/mat/BoardCameraFit.h"

#include <algorithm>
#include <numbers>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"

DESCRIBE(BoardCameraFit) {
    FIELD(_wing);
}

void BoardCameraFit::Created() {
    _camera = GetComponent<Camera>();
    _fieldOfView = _camera->FieldOfView();
    _orthographicSize = _camera->OrthographicSize();
    EachFrame();
}

void BoardCameraFit::EachFrame() {
    constexpr float HalfDegree = std::numbers::pi_v<float> / 360, BoardAspect = 16.f / 9;
    float widening = std::max(1.f, BoardAspect / _camera->Aspect());
    _camera->SetFieldOfView(std::atan(std::tan(_fieldOfView * HalfDegree) * widening) / HalfDegree);
    _camera->SetOrthographicSize(_orthographicSize * widening);
    // Beyond it there are a phone's notch and the end of the table.
    constexpr float MostStretch = 1.2f;
    if (_wing)
        _wing->SetLocalScale({std::clamp(_camera->Aspect() / BoardAspect, 1.f, MostStretch), 1, 1});
}
