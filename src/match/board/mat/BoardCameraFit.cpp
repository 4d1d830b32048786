#include "match/board/mat/BoardCameraFit.h"

#include <algorithm>
#include <numbers>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"

DESCRIBE(BoardCameraFit) {
    FIELD(_boardAspect);
}

void BoardCameraFit::Created() {
    _camera = GetComponent<Camera>();
    _fieldOfView = _camera->FieldOfView();
    _orthographicSize = _camera->OrthographicSize();
    EachFrame();
}

void BoardCameraFit::EachFrame() {
    constexpr float HalfDegree = std::numbers::pi_v<float> / 360;
    float widening = std::max(1.f, _boardAspect / _camera->Aspect());
    _camera->SetFieldOfView(std::atan(std::tan(_fieldOfView * HalfDegree) * widening) / HalfDegree);
    _camera->SetOrthographicSize(_orthographicSize * widening);
}
