/*
 * Places hint arrows beside their targets, either on the canvas or in the world. UpdateTarget
 * stores the target, turns the arrow and activates it, then runs LateFrame at once so that the
 * arrow doesn't appear in its old place or size first. After that, LateFrame keeps it fitted to a
 * target or camera that moves. Hide empties the target data, which marks the arrow as free for the
 * manager's pool.
 */
#include "menu/hints/DoinkerArrow.h"

#include "cards/ScreenRects.h"
#include "engine/ui/Canvas.h"

static constexpr float ScreenEdgePadding_ = 5;

namespace {

struct Aim {
    Vector2 PointsTo;
    float CanvasAngle;
    float BoardAngle;
};

// None for a direction that only newer content knows.
const Aim* FindAim(DoinkerArrowDirection direction) {
    // Indexed by the direction's value, so the rows must keep the order of the enum. The two
    // angles differ because the canvas arrow points down when unturned and the board arrow up. The
    // board arrow is also seen mirrored after the half turn in DoinkerArrow3d::LateFrame: 90
    // degrees takes its tip to its own left, which is the viewer's right.
    static constexpr Aim Aims[] = {{{1, 0}, 90, 90}, {{0, -1}, 0, 180}, {{-1, 0}, -90, 270}, {{0, 1}, 180, 0}};
    // The cast makes a negative value huge, so one comparison covers both ends.
    return size_t(direction) < std::size(Aims) ? &Aims[size_t(direction)] : nullptr;
}

}  // namespace

DESCRIBE(DoinkerArrowCommon, _visuals);

int32_t DoinkerArrowCommon::TargetInstanceId() const {
    return _targetData.TargetTransform ? _targetData.TargetTransform->Object().Id() : 0;
}

void DoinkerArrowCommon::UpdateTarget(const DoinkerArrowTargetData& target, DoinkerArrowDirection,
                                      bool showInvisibleArrow) {
    _targetData = target;
    Object().SetLayerOfTree(target.TargetTransform->Object().Layer());
    // An invisible arrow hides only its visuals. Its object stays active and keeps its target, so
    // the pool still counts it as taken.
    _visuals->SetActive(!showInvisibleArrow);
    Object().SetActive(true);
}

void DoinkerArrowCommon::Hide() {
    _targetData = {};
    Object().SetActive(false);
}

// --- On the canvas ---

DESCRIBE(DoinkerArrow2d) {}

void DoinkerArrow2d::UpdateTarget(const DoinkerArrowTargetData& target, DoinkerArrowDirection direction,
                                  bool showInvisibleArrow) {
    DoinkerArrowCommon::UpdateTarget(target, direction, showInvisibleArrow);
    _direction = direction;
    _isInvisible = showInvisibleArrow;
    if (const Aim* aim = FindAim(direction))
        Transform().SetLocalEulerAngles({0, 0, aim->CanvasAngle});
    LateFrame();
}

void DoinkerArrow2d::LateFrame() {
    const Ref<::Transform>& target = _targetData.TargetTransform;
    const bool hasTarget = target && target->Object().IsActive();
    // Only the visuals are switched, since LateFrame has to go on running to bring them back when
    // the target becomes active again.
    _visuals->SetActive(hasTarget && !_isInvisible);
    if (!hasTarget)
        return;

    const Rectangle& layer = Rectangle::Of(Object().Parent()->Transform());
    Rectangle& arrow = Rectangle::Of(*this);
    arrow.SetAnchoredPosition(PlaceBeside(*target, layer));
    // Has to follow the line above, because WayOntoScreen measures the visuals where they stand
    // now.
    arrow.SetAnchoredPosition(arrow.AnchoredPosition() + WayOntoScreen(layer));
}

Vector2 DoinkerArrow2d::WayOntoScreen(const Rectangle& layer) const {
    const auto corners = Rectangle::Of(_visuals->Transform()).WorldCorners();
    const Vector2 first(layer.ToLocal(corners[0])), opposite(layer.ToLocal(corners[2]));
    const Vector2 middle = (first + opposite) / 2;
    const float padding = ScreenEdgePadding_ / Canvas::Of(Object())->ScaleFactor();
    // How far the middle of the visuals may lie from the layer's origin, which is taken to be its
    // centre. With a layer 1000 wide, visuals 100 wide and a padding of 5, that is 445; a middle
    // at 480 gives a way of -35.
    const Vector2 reach{(layer.Width() - std::abs(opposite.x - first.x)) / 2 - padding,
                        (layer.Height() - std::abs(opposite.y - first.y)) / 2 - padding};
    return Vector2(std::clamp(middle.x, -reach.x, reach.x), std::clamp(middle.y, -reach.y, reach.y)) - middle;
}

// A target that is no rectangle counts as a point.
Vector2 DoinkerArrow2d::PlaceBeside(const ::Transform& target, const Rectangle& layer) const {
    const Aim* aim = FindAim(_direction);
    // Without a side to stand on, it stays in the middle of the layer.
    if (!aim)
        return {};
    Vector2 least(layer.ToLocal(target.Position()));
    Vector2 most = least;
    if (const auto* rectangle = dynamic_cast<const Rectangle*>(&target)) {
        const auto corners = rectangle->WorldCorners();
        least = Vector2(layer.ToLocal(corners[0]));
        most = Vector2(layer.ToLocal(corners[2]));
    }
    // In pixels, whatever the size of the screen.
    const Vector2 away = Rectangle::Of(*this).Size() / 2 + Vector2(_targetData.PositionOffset);
    const Vector2 distance = (most - least) / 2 + away / Canvas::Of(Object())->ScaleFactor();
    // Subtracting puts the arrow on the side it points away from. For a target from x 100 to 300,
    // an arrow of size 60, no offset and a scale factor of 2, the distance is 100 + 30 / 2 = 115,
    // so an arrow pointing right stands at 200 - 115 = 85.
    return (least + most) / 2 - Vector2(aim->PointsTo.x * distance.x, aim->PointsTo.y * distance.y);
}

// --- In the world ---

DESCRIBE(DoinkerArrow3d, _arrowContainerTrans, testScaleFactor);

void DoinkerArrow3d::UpdateTarget(const DoinkerArrowTargetData& target, DoinkerArrowDirection direction,
                                  bool showInvisibleArrow) {
    // The parent comes first: the offset set below is local to it, and LateFrame reads its scale.
    Object().SetParent(&target.TargetTransform->Object(), Placement::KeepWorld);
    DoinkerArrowCommon::UpdateTarget(target, direction, showInvisibleArrow);
    Transform().SetLocalPosition(target.PositionOffset);
    if (const Aim* aim = FindAim(direction))
        _arrowContainerTrans->SetLocalEulerAngles({0, 0, aim->BoardAngle});
    LateFrame();
}

// Turns the arrow to the camera, in its own size, however the card under it turns and grows.
void DoinkerArrow3d::LateFrame() {
    Ref<Camera> camera = ScreenRects::CameraOf(Object());
    const float parentScale = Object().Parent()->Transform().WorldScale().x;
    // A parent shrunk to zero would lead to a division by zero, so the arrow keeps its last size
    // and rotation.
    if (!camera || parentScale <= 0)
        return;
    const float distance = (camera->Transform().Position() - Transform().Position()).Length();
    // Dividing by the parent's scale cancels it out. At distance 10, with a factor of 0.07 and a
    // parent scale of 2, the local scale is 0.35 and the size in the world 0.7.
    Transform().SetLocalScale(Vector3(1, 1, 1) * (distance * testScaleFactor / parentScale));
    Transform().SetRotation(camera->Transform().Rotation() * Quaternion::Euler({0, 180, 0}));
}
