#include "match/board/mat/BoardCameraFit.h"

#include <algorithm>
#include <numbers>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "ui/PlatformUtils.h"

DESCRIBE(BoardCameraFit, _wing);

void BoardCameraFit::Created() {
    _camera = GetComponent<Camera>();
    _fieldOfView = _camera->FieldOfView();
    _orthographicSize = _camera->OrthographicSize();
    _isPhone = PlatformUtils::IsMobileLayout();
    if (_wing)
        _wingPosition = _wing->LocalPosition();
    EachFrame();
}

void BoardCameraFit::EachFrame() {
    constexpr float HalfDegree = std::numbers::pi_v<float> / 360, BoardAspect = 16.f / 9;
    float widening = std::max(1.f, BoardAspect / _camera->Aspect());
    _camera->SetFieldOfView(std::atan(std::tan(_fieldOfView * HalfDegree) * widening) / HalfDegree);
    _camera->SetOrthographicSize(_orthographicSize * widening);
    if (!_wing)
        return;
    if (widening > 1 && !_isPhone)
        return BringHandNearer(widening);
    // Beyond it there are a phone's notch and the end of the table.
    constexpr float MostStretch = 1.2f;
    _wing->SetLocalScale({std::clamp(_camera->Aspect() / BoardAspect, 1.f, MostStretch), 1, 1});
    // On phones it stands elsewhere, and stays there.
    if (!_isPhone)
        _wing->SetLocalPosition(_wingPosition);
}

// Into the room that a squarer screen leaves below the board. What lies nearer looks larger, and farther from the
// middle. Where there is enough of that room, the row passes below the avatar, as wide as the screen, so that each name
// can be read; the rules lie below the screen's edge then, as on phones.
void BoardCameraFit::BringHandNearer(float widening) {
    constexpr float MostAspectForWholeRow = 1.45f, PartForCards = 0.85f, HandHeight = 3.2f, RowWidth = 18.9f;
    // Half of what the camera sees, at a distance of 1.
    constexpr float Sight = 14 / 60.f;
    // As a part of that, where the avatar ends. Above the most growth, cards would rise through the shade of a choice.
    constexpr float AvatarEnd = 0.958f, GrowthBelowAvatar = 3, MostGrowth = 1.1f, RulesHeight = 2.47f;
    const bool isWholeRow = _camera->Aspect() <= MostAspectForWholeRow;
    const float growth = isWholeRow ? std::min(GrowthBelowAvatar * (widening - AvatarEnd), MostGrowth)
                                    : 1 + (PartForCards * (widening - 1));
    const float distance = Transform().Position().y - HandHeight;
    const float right = _wingPosition.x + RowWidth, left = isWholeRow ? -right : _wingPosition.x;
    _wing->SetLocalScale({(right - left) / RowWidth / growth, 1, 1});
    _wing->SetLocalPosition({left / growth, distance * (1 - (1 / growth)),
                             Sight * distance * (1 - (widening / growth)) - (isWholeRow ? RulesHeight : 0)});
}
