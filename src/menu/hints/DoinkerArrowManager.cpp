/*
 * Lends out arrows from two pools, one for targets on the canvas and one for targets in the world.
 * ShowArrow checks the type, picks the pool, fills in the offset and returns the id of the arrow's
 * object, or 0 when it shows none. The hiding methods search both pools and put matching arrows
 * back for later use. OnRegistration has to run before the first ShowArrow, as it gives the pools
 * their templates and parents.
 */
#include "menu/hints/DoinkerArrowManager.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Rectangle.h"

static bool LiesOnCanvas(DoinkerArrowTargetType type) {
    using enum DoinkerArrowTargetType;
    // The last test takes in every type from the profile button on, so a type's place in the enum
    // decides which pool serves it.
    return type == EndTurnButton || type == MagicaIndicator || type == Menu_BackButton ||
           type >= Menu_MainMenuState_ProfileButton;
}

DESCRIBE(DoinkerArrowManager, _canvasArrowTemplate, _boardArrowTemplate, _canvas, DEBUG_DoinkerDragCardOffset,
         DEBUG_DoinkerHandInspectCardOffset, DEBUG_DoinkerBoardInspectRightCardOffset,
         DEBUG_DoinkerBoardInspectLeftCardOffset, DEBUG_DoinkerHandCardOffset, DEBUG_DoinkerOpponentHealthOffset,
         DEBUG_DoinkerPlayerHealthOffset, DEBUG_DoinkerMagicaRingOffset, DEBUG_DoinkerLaneOffset,
         DEBUG_DoinkerUnopenedPackOffset);

void DoinkerArrowManager::OnRegistration() {
    // The second value is the parent of new copies, and also the place to which hidden arrows
    // return.
    _2dArrowPool = {_canvasArrowTemplate, _canvas};
    _3dArrowPool = {_boardArrowTemplate, &Object()};
}

int32_t DoinkerArrowManager::ShowArrow(DoinkerArrowTargetData target, DoinkerArrowDirection direction,
                                       bool showInvisibleArrow) {
    using enum DoinkerArrowTargetType;
    // The upper bound is a fixed name: a type added behind Menu_DailyQuests is turned away until
    // this check is changed too.
    if (target.TargetType < None || target.TargetType > Menu_DailyQuests) {
        Log::Warning(Format(
            "DoinkerArrowManager.ShowArrow() no DoinkerArrowTargetDimension known for DoinkerArrowTargetType:{0}",
            target.TargetType));
        return 0;
    }
    if (target.TargetType == None) {
        Log::Warning(
            "DoinkerArrowManager.ShowArrow() invalid DoinkerArrowTragetDimension(None) for "
            "DoinkerArrowTargetType(None)");
        return 0;
    }
    const bool isOnCanvas = LiesOnCanvas(target.TargetType);
    if (!isOnCanvas && target.TargetTransform.As<Rectangle>() && target.TargetTransform->Object().Parent()) {
        Log::Warning(
            "Trying to add a Doinker Arrow to an object that already has RectTransform, trying to attach to parent. "
            "Should probably change target");
        // From here on the parent counts as the target, also when the pool looks for an arrow by
        // the target's id. A rectangle without a parent is kept as it is.
        target.TargetTransform = &target.TargetTransform->Object().Parent()->Transform();
    }
    // Replaces whatever offset the caller passed in.
    target.PositionOffset = GetDebugOffset(target.TargetType, direction);
    ArrowPool& pool = isOnCanvas ? _2dArrowPool : _3dArrowPool;
    DoinkerArrowCommon& arrow = pool.GetArrow(target.TargetTransform->Object().Id());
    arrow.UpdateTarget(target, direction, showInvisibleArrow);
    return arrow.Object().Id();
}

void DoinkerArrowManager::HideArrowByInstanceId(int32_t instanceId) {
    // Compares with the id that ShowArrow returned, which belongs to the arrow's object and not to
    // its target.
    HideArrows([instanceId](const DoinkerArrowCommon& arrow) { return arrow.Object().Id() == instanceId; });
}

void DoinkerArrowManager::HideArrowsByTargetType(DoinkerArrowTargetType type) {
    HideArrows([type](const DoinkerArrowCommon& arrow) { return arrow.TargetType() == type; });
}

void DoinkerArrowManager::HideAllArrows() {
    HideArrows([](const DoinkerArrowCommon&) { return true; });
}

void DoinkerArrowManager::HideArrows(FunctionRef<bool(const DoinkerArrowCommon&)> isMeant) {
    // Both pools are asked, because neither an id nor a predicate tells which one holds the arrow.
    _2dArrowPool.DeactivateArrows(isMeant);
    _3dArrowPool.DeactivateArrows(isMeant);
}

Vector3 DoinkerArrowManager::GetDebugOffset(DoinkerArrowTargetType type, DoinkerArrowDirection direction) const {
    using enum DoinkerArrowTargetType;
    switch (type) {
        case HandCard:
        case HandCardLast:
            return DEBUG_DoinkerHandCardOffset;
        case DragCard:
        case OpponentBoardCards:
        case PlayerBoardCards:
            return DEBUG_DoinkerDragCardOffset;
        case OpponentAvatarHealth:
            return DEBUG_DoinkerOpponentHealthOffset;
        case PlayerAvatarHealth:
            return DEBUG_DoinkerPlayerHealthOffset;
        case MagicaRing:
            return DEBUG_DoinkerMagicaRingOffset;
        case HandInspectionCardAny:
        case HandInspectionCardSpecific:
            return DEBUG_DoinkerHandInspectCardOffset;
        case OpponentBoardInspectionCardAny:
        case OpponentBoardInspectionCardSpecific:
            // The only case where the direction counts. Every direction but Left takes the offset
            // for the right side.
            return direction == DoinkerArrowDirection::Left ? DEBUG_DoinkerBoardInspectLeftCardOffset
                                                            : DEBUG_DoinkerBoardInspectRightCardOffset;
        case Menu_PackOpenState_UnopenedPack:
            return DEBUG_DoinkerUnopenedPackOffset;
        default:
            // The lanes are tested as a range, so their types must stay side by side in the enum.
            // Types without an offset of their own get zero.
            return type >= LanePlayerLeft && type <= LaneOppontentBoth ? DEBUG_DoinkerLaneOffset : Vector3();
    }
}

DoinkerArrowCommon& DoinkerArrowManager::ArrowPool::GetArrow(int32_t targetInstanceId) {
    // An arrow in the world is a child of its target, and destroyed with it.
    std::erase_if(Arrows, [](const auto& arrow) { return !arrow; });
    // A target that already has an arrow gets the same one again, so showing it twice with
    // different directions turns one arrow and returns the same id. Otherwise an idle arrow is
    // taken, and a new copy is made only when there is none.
    auto found = std::ranges::find(Arrows, targetInstanceId, &DoinkerArrowCommon::TargetInstanceId);
    if (found == Arrows.end())
        found = std::ranges::find(Arrows, DoinkerArrowTargetType::None, &DoinkerArrowCommon::TargetType);
    if (found != Arrows.end())
        return **found;
    return *Arrows.emplace_back(SceneObject::Copy(Template, Parent.Get())->GetComponent<DoinkerArrowCommon>());
}

void DoinkerArrowManager::ArrowPool::DeactivateArrows(FunctionRef<bool(const DoinkerArrowCommon&)> isMeant) {
    for (const Ref<DoinkerArrowCommon>& arrow : Arrows) {
        // Arrows destroyed with their targets stay in the list as empty references until the next
        // GetArrow, hence the first test.
        if (arrow && isMeant(*arrow)) {
            arrow->Hide();
            // An arrow left under its former target would be destroyed along with it and lost to
            // the pool.
            arrow->Object().SetParent(Parent.Get(), Placement::KeepWorld);
        }
    }
}
