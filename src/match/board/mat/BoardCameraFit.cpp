#include "match/board/mat/BoardCameraFit.h"

#include <algorithm>
#include <numbers>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "ui/PlatformUtils.h"

DESCRIBE(BoardCameraFit, _orthographicSizeOnPhone, _wing);

namespace {

constexpr float RowWidth = 18.9f;

// The hand fills the room that a squarer screen leaves below the board.
struct HandRow {
    // How much larger the hand looks because it is brought nearer to the camera.
    float Growth = 1;
    float Left = 0;
    // How much of it lies below the screen's edge.
    float Sunk = 0;
};

HandRow FitHandRow(float aspect, float widening, float usualLeft) {
    constexpr float MostAspectForWholeRow = 1.45f, PartForCards = 0.85f;
    if (aspect > MostAspectForWholeRow)
        return {.Growth = 1 + (PartForCards * (widening - 1)), .Left = usualLeft};
    // On a squarer screen the row lies below the avatar, as wide as the screen, so that each name can be read. The
    // rules are sunk, as on phones. Above the most growth, cards would rise through the shade of a choice.
    constexpr float AvatarEnd = 0.958f, GrowthBelowAvatar = 3, MostGrowth = 1.1f, RulesHeight = 2.47f;
    // Half of a wide screen has room for the rules, beside the player's name.
    constexpr float MostAspectForRules = 1.2f, PartBesideName = 0.54f;
    const bool showsRules = aspect < MostAspectForRules;
    return {.Growth = std::min(GrowthBelowAvatar * (widening - AvatarEnd), MostGrowth),
            .Left = -(usualLeft + RowWidth) * (showsRules ? PartBesideName : 1),
            .Sunk = showsRules ? 0 : RulesHeight};
}

}  // namespace

float BoardCameraFit::OrthoScale() {
    return PlatformUtils::IsMobileLayout() ? 1.06f : 0.77f;
}

Vector3 BoardCameraFit::OrthoPoint(const Vector3& boardPoint) {
    // On phones that camera stands nearer to the opponent than the others.
    constexpr Vector3 PhoneShift{0, 0, 3.2f};
    return boardPoint * OrthoScale() + (PlatformUtils::IsMobileLayout() ? PhoneShift : Vector3::Zero);
}

void BoardCameraFit::Created() {
    _camera = GetComponent<Camera>();
    _fieldOfView = _camera->FieldOfView();
    _isPhone = PlatformUtils::IsMobileLayout();
    _orthographicSize =
        _isPhone && _orthographicSizeOnPhone > 0 ? _orthographicSizeOnPhone : _camera->OrthographicSize();
    if (_wing)
        _wingPosition = _wing->LocalPosition();
    // In time for this frame's picture.
    EachFrame();
}

void BoardCameraFit::EachFrame() {
    constexpr float HalfDegree = std::numbers::pi_v<float> / 360;
    float widening = std::max(1.f, BoardAspect / _camera->Aspect());
    _camera->SetFieldOfView(std::atan(std::tan(_fieldOfView * HalfDegree) * widening) / HalfDegree);
    _camera->SetOrthographicSize(_orthographicSize * widening);
    if (!_wing)
        return;
    if (widening > 1 && !_isPhone)
        return BringHandNearer(widening);
    // A wider row would reach under a phone's notch and beyond the end of the table.
    constexpr float MostStretch = 1.2f;
    _wing->SetLocalScale({std::clamp(_camera->Aspect() / BoardAspect, 1.f, MostStretch), 1, 1});
    // On phones the hand stands elsewhere than in the template, and stays there.
    if (!_isPhone)
        _wing->SetLocalPosition(_wingPosition);
}

void BoardCameraFit::BringHandNearer(float widening) {
    // Half of what the camera sees, at a distance of 1.
    constexpr float Sight = 14 / 60.f, HandHeight = 3.2f;
    const HandRow row = FitHandRow(_camera->Aspect(), widening, _wingPosition.x);
    const float width = _wingPosition.x + RowWidth - row.Left;
    const float distance = Transform().Position().y - HandHeight;
    _wing->SetLocalScale({width / RowWidth / row.Growth, 1, 1});
    _wing->SetLocalPosition({row.Left / row.Growth, distance * (1 - (1 / row.Growth)),
                             Sight * distance * (1 - (widening / row.Growth)) - row.Sunk});
}
