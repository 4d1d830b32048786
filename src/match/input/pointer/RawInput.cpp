#include "match/input/pointer/RawInput.h"

#include <array>
#include <optional>

#include "engine/GameTime.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputEvents.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/ui/Pointer.h"
#include "match/board/BoardPlaces.h"
#include "match/board/BoardState.h"
#include "match/board/cards/Card3D.h"
#include "match/hud/LaneTooltip.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/EventSystemUtilities.h"
#include "ui/neighbours/DeveloperTools.h"
#include "ui/settings/SettingsManager.h"

namespace {

struct DeviceReading {
    std::optional<Vector2> Position = {};
    bool IsOverUi = false;
    bool IsPressed = false;
    bool IsHeld = false;
    bool IsReleased = false;
    bool IsCancelled = false;
    // In seconds.
    float SlowRelease = 0;
};

// In a long frame the pointer has moved on since it was pressed.
Vector2 PressedAt(Vector2 now) {
    for (const InputEvent& event : InputEvents::OfFrame()) {
        if ((event.Kind == InputKind::MouseDown && event.Button == MouseButton::Left) ||
            (event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began))
            return event.Position;
    }
    return now;
}

DeviceReading ReadFinger(const RawInput& last) {
    constexpr float SlowRelease = 0.4f;
    if (Touches::Count() > 0) {
        return {.Position = PressedAt(Touches::All().front().Position),
                .IsOverUi = EventSystemUtilities::IsPointerOverUi(),
                .IsPressed = !last.IsHeld(),
                .IsHeld = true};
    }
    if (!last.IsHeld())
        return {};
    // The finger is gone, and the UI would answer for the mouse.
    return {.Position = last.screenPosition, .IsOverUi = last.isOverUi, .IsReleased = true, .SlowRelease = SlowRelease};
}

DeviceReading ReadMouse() {
    constexpr float SlowRelease = 0.2f;
    return {.Position = PressedAt(Mouse::Position()),
            .IsOverUi = EventSystemUtilities::IsPointerOverUi(),
            .IsPressed = Mouse::WentDown(MouseButton::Left),
            .IsHeld = Mouse::IsHeld(MouseButton::Left),
            .IsReleased = Mouse::WentUp(MouseButton::Left),
            .IsCancelled = Mouse::IsHeld(MouseButton::Right) || Mouse::WentDown(MouseButton::Right) ||
                           Keyboard::WentDown(Key::Escape),
            .SlowRelease = SlowRelease};
}

bool IsLaneSignAt(Vector2 screenPosition) {
    const Ref<SceneObject> hit = Pointer::HitAt(screenPosition).Object;
    return hit && hit->GetComponentInParents<LaneTooltipTrigger>();
}

Ref<Card3D> AvatarOf(const BoardState& board, PlayerControllerType side) {
    Ref<IClientGameZone> zone = board.FindLane(GameZoneName::AvatarBoard, side);
    return zone ? zone->FindCardAtPosition(0) : nullptr;
}

void FindWhatIsPointedAt(RawInput& input, const BoardState& board, CardCast::Cards cards, CastRange range) {
    const Camera* camera = board.InputCamera.Get();
    input.worldPosition = RaycastToVirtualPlane(camera, input.screenPosition, Vector3::Up, Vector3::Zero);
    input.dragCardPosition =
        RaycastToVirtualPlane(camera, input.screenPosition, Vector3::Up, Vector3::Up * range.DragCardHeight);
    if (input.isOverUi)
        return;
    const CardCast cast(board, input.screenPosition, range.MaxDistance);
    input.cardUnderPointer = cast.FindCard(cards);
    input.doubleCardHalfUnderPointer = cast.FindBottomHalf(cards);
    input.avatarCardUnderPointer = cast.FindCard(
        std::array{AvatarOf(board, PlayerControllerType::Player), AvatarOf(board, PlayerControllerType::Opponent)});
    if (input.cardUnderPointer)
        input.cardUnderPointerId = input.cardUnderPointer->NetUid();
}

void FollowGesture(RawInput& input, const RawInput& last, const DeviceReading& device) {
    using enum TouchEventType;
    input.onDownInput = {.screenPosition = input.screenPosition};
    if (device.IsCancelled) {
        input.touchEvent = Cancel;
    } else if (last.IsHeld()) {
        input.onDownInput = last.onDownInput;
        const bool isSlow = GameTime::Now() - last.onDownInput.frameTime >= device.SlowRelease;
        if (device.IsHeld)
            input.touchEvent = Held;
        else if (device.IsReleased)
            input.touchEvent = isSlow ? Up_Slow : Up_Fast;
    } else if (device.IsPressed) {
        input.onDownInput = {GameTime::Now(), input.screenPosition, input.cardUnderPointer};
        input.touchEvent = device.IsReleased ? Up_Fast : Held;
    }
}

}  // namespace

RawInput CollectRawInput(const RawInput& last, const BoardState& board, CardCast::Cards cards, CastRange range) {
    RawInput input;
    input.isTouch = SettingsManager::Instance()->UseTouchInput();
    input.lastTouchEvent = last.touchEvent;
    const DeviceReading device = input.isTouch ? ReadFinger(last) : ReadMouse();
    if (device.Position) {
        input.screenPosition = *device.Position;
        input.deltaScreenPosition = input.screenPosition - last.screenPosition;
        input.isOverUi = device.IsOverUi;
        input.isOverControl = device.IsOverUi && !IsLaneSignAt(*device.Position);
        FindWhatIsPointedAt(input, board, cards, range);
    }
    FollowGesture(input, last, device);
    if (input.touchEvent == TouchEventType::Up_Fast && input.cardUnderPointerId.IsValid())
        DeveloperTools::Get().DebugCardClick(input.cardUnderPointerId);
    return input;
}

bool IsPointerInsideReturnToHandBounds(const RawInput& input, const BoardState& board) {
    const Vector3 corner = board.Places->ReturnToHand()->Position();
    return input.worldPosition.z <= corner.z && (!PlatformUtils::IsMobileLayout() || input.worldPosition.x <= corner.x);
}
