/*
 * Reads the mouse or the first finger and builds one RawInput per frame from it and the previous
 * one. TakeChange picks at most one press or release, which fixes the position; then the cards
 * under that position are found, and last FollowGesture turns the change into a touch event. That
 * order matters, because a press remembers the card it landed on. Changes that don't fit into the
 * frame wait in laterChanges, so the caller must pass the last result back in.
 */
#include "match/input/pointer/RawInput.h"

#include <array>
#include <optional>

#include "cards/Card3D.h"
#include "engine/GameTime.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputEvents.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/ui/Pointer.h"
#include "match/board/BoardPlaces.h"
#include "match/board/BoardState.h"
#include "match/hud/LaneTooltip.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/EventSystemUtilities.h"
#include "ui/neighbours/DeveloperTools.h"
#include "ui/settings/SettingsManager.h"

namespace {

// None without a finger on the screen.
std::optional<Vector2> PointerPosition(bool isTouch) {
    if (!isTouch)
        return Mouse::Position();
    // Only the first touch counts as the pointer.
    return Touches::Count() > 0 ? std::optional(Touches::All().front().Position) : std::nullopt;
}

bool IsPointerDown(bool isTouch) {
    // The phases from Ended on, which include Cancelled, mean that the finger is gone.
    return isTouch ? Touches::Count() > 0 && Touches::All().front().Phase < TouchPhase::Ended
                   : Mouse::IsHeld(MouseButton::Left);
}

// The UI itself only tells of where the pointer is now.
bool IsOverUi(Vector2 position, bool isTouch) {
    // The cheap question suits only the current position. An event from earlier in the frame needs
    // its own hit test at the place where it happened.
    if (position == PointerPosition(isTouch))
        return EventSystemUtilities::IsPointerOverUi();
    return static_cast<bool>(Pointer::HitByPress(position, isTouch).Object);
}

// Other fingers play no part until the first one is lifted.
bool IsOfFirstFinger(const InputEvent& event) {
    const auto& touches = Touches::All();
    // The list may already be empty when the event of the last lifted finger is handled, so that
    // case must pass too.
    return event.Kind == InputKind::TouchChanged &&
           (touches.empty() || touches.front().Finger == event.Finger || touches.front().Phase >= TouchPhase::Ended);
}

void AddChangesOfFrame(std::vector<PointerChange>& changes, bool isTouch) {
    for (const InputEvent& event : InputEvents::OfFrame()) {
        const bool isOfPointer = isTouch ? IsOfFirstFinger(event) : event.Button == MouseButton::Left;
        const bool isDown = isTouch ? event.Phase == TouchPhase::Began : event.Kind == InputKind::MouseDown;
        const bool isUp = isTouch ? event.Phase >= TouchPhase::Ended : event.Kind == InputKind::MouseUp;
        // Plain movement is dropped here; its effect is seen through the current position.
        if (isOfPointer && (isDown || isUp))
            changes.push_back(
                {isDown, event.Position, IsOverUi(event.Position, isTouch), event.Phase == TouchPhase::Cancelled});
    }
}

// None while the pointer only moves or rests.
std::optional<PointerChange> TakeChange(RawInput& input, const RawInput& last) {
    // What was left over goes first and the new events follow, so the order is kept. When a tap's
    // press and release fall into one frame, the press is used now and the release in the next
    // frame.
    std::vector<PointerChange>& changes = input.laterChanges;
    changes = last.laterChanges;
    AddChangesOfFrame(changes, input.isTouch);
    if (!changes.empty()) {
        // A copy, since erasing the front would leave a reference pointing at the wrong entry.
        const PointerChange first = changes.front();
        // A held card first moves to where it was let go. The release itself counts in the next frame.
        if (last.IsHeld() && !first.isDown && first.position != last.screenPosition)
            return PointerChange{true, first.position, first.isOverUi};
        changes.erase(changes.begin());
        return first;
    }
    // The press or release was missed while another device was in use. For the mouse only a release is made up: it may
    // be held after its gesture was cancelled.
    const bool isDown = IsPointerDown(input.isTouch);
    // The release is put where the pointer was last seen, not where it may be by now.
    if (last.IsHeld() && !isDown)
        return PointerChange{false, last.screenPosition, last.isOverUi};
    // The position can be taken without a check, because a touch that is down means that there is
    // a first finger.
    if (!last.IsHeld() && isDown && input.isTouch)
        return PointerChange{true, *PointerPosition(true), EventSystemUtilities::IsPointerOverUi()};
    return std::nullopt;
}

bool IsCancelled(bool isTouch) {
    // The right button cancels for as long as it is held, Escape only in the frame it goes down.
    // Touches are cancelled through their own phase instead.
    return !isTouch && (Mouse::IsHeld(MouseButton::Right) || Mouse::WentDown(MouseButton::Right) ||
                        Keyboard::WentDown(Key::Escape));
}

bool IsLaneSignAt(Vector2 screenPosition) {
    const Ref<SceneObject> hit = Pointer::HitAt(screenPosition).Object;
    return hit && hit->GetComponentInParents<LaneTooltipTrigger>();
}

// The cards of a hand may lie a little apart. A finger between two of them takes the left one.
Ref<Card3D> FindCardBesideGap(const BoardState& board, Vector2 finger, CardCast::Cards cards, float maxDistance) {
    // Both sides of the finger must hit a card of the player's hand. With a reach of 20 and the
    // finger at x 300, the card at 320 must exist and the one at 280 is returned. Beyond either
    // end of the hand one side misses and nothing is found.
    const Ref<IClientGameZone> hand = board.FindLane(GameZoneName::Hand, PlayerControllerType::Player);
    auto findAt = [&](float aside) {
        const Ref<Card3D> card = CardCast(board, finger + Vector2(aside, 0), maxDistance).FindCard(cards);
        return card && hand && hand->ContainsCard(card->NetUid().Id) ? card : nullptr;
    };
    return findAt(Pointer::Reach()) ? findAt(-Pointer::Reach()) : nullptr;
}

// A card that flies past must not take the press from the one that lies there.
Ref<Card3D> FindPressedCard(const CardCast& cast, const BoardState& board, CardCast::Cards cards) {
    // Left out are cards that are both animating and away from their place. They are tried again
    // only if nothing else was hit, so a flying card can still be pressed on its own.
    std::vector<Ref<Card3D>> lying(cards.begin(), cards.end());
    std::erase_if(lying, [&](const auto& card) { return card->Animating() && board.IsAwayFromPlace(*card); });
    const Ref<Card3D> found = cast.FindCard(lying);
    return found ? found : cast.FindCard(cards);
}

void FindWhatIsPointedAt(RawInput& input, const BoardState& board, CardCast::Cards cards, CastRange range) {
    const Camera* camera = board.InputCamera.Get();
    // The point on the board at height 0, which the lane and hand checks use.
    input.worldPosition = RaycastToVirtualPlane(camera, input.screenPosition, Vector3::Up, Vector3::Zero);
    // A phone's hand lies higher than cards are carried, and would cover one that is kept in it.
    constexpr float AboveHand = 2;
    const Ref<IClientGameZone> hand = board.FindLane(GameZoneName::Hand, PlayerControllerType::Player);
    const bool isOverHand = hand && hand->ContainsPoint(input.worldPosition);
    // Over the hand the greater height wins: with a drag height of 3 and a hand at 2 the card is
    // carried at 4, with a hand at 0 it stays at 3.
    const float height =
        isOverHand ? std::max(range.DragCardHeight, hand->Transform().Position().y + AboveHand) : range.DragCardHeight;
    input.dragCardPosition = RaycastToVirtualPlane(camera, input.screenPosition, Vector3::Up, Vector3::Up * height);
    // The positions above are set even over the UI, so a carried card keeps following. No card can
    // be hit through the UI.
    if (input.isOverUi)
        return;
    const CardCast cast(board, input.screenPosition, range.MaxDistance);
    input.cardUnderPointer = FindPressedCard(cast, board, cards);
    if (!input.cardUnderPointer && input.isTouch)
        input.cardUnderPointer = FindCardBesideGap(board, input.screenPosition, cards, range.MaxDistance);
    input.doubleCardHalfUnderPointer = cast.FindBottomHalf(cards);
    // The avatars are cast for apart from the cards, so one can be reported together with a card
    // under the pointer.
    input.avatarCardUnderPointer = cast.FindCard(
        std::array{board.FindAvatar(PlayerControllerType::Player), board.FindAvatar(PlayerControllerType::Opponent)});
    if (input.cardUnderPointer)
        input.cardUnderPointerId = input.cardUnderPointer->NetUid();
}

void FollowGesture(RawInput& input, const RawInput& last, const std::optional<PointerChange>& change) {
    using enum TouchEventType;
    input.onDownInput = {.screenPosition = input.screenPosition};
    // Cancelling goes before everything else, so a release in the same frame doesn't carry out the
    // gesture.
    if (IsCancelled(input.isTouch) || (change && change->isCancelled)) {
        input.touchEvent = Cancel;
    } else if (last.IsHeld()) {
        const float slowRelease = input.isTouch ? Pointer::LongestTap : 0.2f;
        // Where, when and on which card the press began is carried along until the gesture ends.
        input.onDownInput = last.onDownInput;
        const bool isReleased = change && !change->isDown;
        // Counted from the press. For the mouse, a release 0.1 s later is Up_Fast and one 0.3 s
        // later Up_Slow.
        const bool isSlow = isReleased && change->earliestTime - last.onDownInput.frameTime >= slowRelease;
        // A change that is down while already held is the move that TakeChange puts before a
        // release, so it stays Held.
        input.touchEvent = !isReleased ? Held : isSlow ? Up_Slow : Up_Fast;
    } else if (change && change->isDown) {
        input.onDownInput = {GameTime::ExactNow(), input.screenPosition, input.cardUnderPointer};
        input.touchEvent = Held;
    }
}

}  // namespace

bool RawInput::IsOn(CardNetUid card) const {
    return cardUnderPointerId == card || (avatarCardUnderPointer && avatarCardUnderPointer->NetUid() == card);
}

RawInput CollectRawInput(const RawInput& last, const BoardState& board, CardCast::Cards cards, CastRange range) {
    RawInput input;
    input.isTouch = SettingsManager::Instance()->UseTouchInput();
    input.lastTouchEvent = last.touchEvent;
    const std::optional<PointerChange> change = TakeChange(input, last);
    // Without a finger on the screen there is no position, and the input keeps its defaults with
    // no card under it.
    if (const auto position = change ? change->position : PointerPosition(input.isTouch)) {
        input.screenPosition = *position;
        input.deltaScreenPosition = input.screenPosition - last.screenPosition;
        input.isOverUi = change ? change->isOverUi : EventSystemUtilities::IsPointerOverUi();
        // A lane sign counts as UI but not as a control.
        input.isOverControl = input.isOverUi && !IsLaneSignAt(*position);
        FindWhatIsPointedAt(input, board, cards, range);
    }
    FollowGesture(input, last, change);
    if (input.touchEvent == TouchEventType::Up_Fast && input.cardUnderPointerId.IsValid())
        DeveloperTools::Get().DebugCardClick(input.cardUnderPointerId);
    return input;
}

bool IsUpGesture(Vector2 gesture) {
    // Up must be at least as strong as sideways: (3, 4) and (3, 3) count, (4, 3) doesn't, and no
    // movement at all fails the first test.
    return gesture.y > 0 && gesture.y >= std::abs(gesture.x);
}

bool IsPointerInsideReturnToHandBounds(const RawInput& input, const BoardState& board) {
    const Vector3 corner = board.Places->ReturnToHand()->Position();
    // The corner bounds the area by depth; on the mobile layout it bounds it by x as well.
    return input.worldPosition.z <= corner.z && (!PlatformUtils::IsMobileLayout() || input.worldPosition.x <= corner.x);
}
